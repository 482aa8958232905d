import type { Translate } from "@/core/i18n";
import type { HippocampusEntry } from "@/core/rpc/gen/companion/v1/companion_pb";
import { firstPhrase } from "./network";

/** A few words that stand for a memory. */
export function entryTitle({ kind, source, content }: HippocampusEntry, t: Translate): string {
  if (kind === "context") return source || t("hippocampus.contextUntitled");
  return firstPhrase(content) || t("hippocampus.untitled");
}

export function entryOrigin({ kind, source }: HippocampusEntry, name: string, t: Translate): string {
  if (kind === "editable") return t("hippocampus.kinds.editable");
  if (kind === "context") return [t("hippocampus.kinds.context"), source].filter(Boolean).join(" · ");
  return t("hippocampus.kinds.other", { name });
}
