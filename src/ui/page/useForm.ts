import { useCurrentRouteInfo, type Href } from "expo-router";
import { useEffect, useRef, useState } from "react";
import { feedback, showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { currentSession } from "@/core/sessionGuard";
import { askServer } from "@/session/askServer";
import { reachRevision } from "@/session/saving";
import { useScreenFocused } from "@/slots/seam/screenFocus";
import { isSame, untouched, useChanges, withTaken, type Changes } from "./changes";
import { tellElsewhere } from "./tellElsewhere";

/*
 * Every form whose changes count once they are saved.
 *
 *   const form = useForm({ about: ["prompts"], stored: prompts, goBack });
 *
 *   <ProductTextField value={form.draft.codex} onChangeText={(codex) => form.change({ codex })} />
 *   <SaveButton isDirty={form.isChanged} isSaving={form.isSaving} onPress={save} />
 *   <UnsavedDialog {...form.question} onSave={save} />
 *
 *   const save = () => form.save((client, edits) => client.setPrompts(edits), "prompts.saveFailed");
 *
 * It holds only what the user has changed; the rest follows the server. The changes belong to what the form is about, not
 * to the page. One can leave while they are being saved: whoever comes back finds the save still running, and whoever is
 * elsewhere when it fails is told so there, and finds everything as it was. What is changed during a save stays, too.
 */

/** What a change answers. */
interface Saved {
  /** `false` is a refusal. */
  ok?: boolean;
  /** Why it was refused, if that is known. */
  reason?: string;
  /** The page says so itself while it is in front. */
  isShown?: boolean;
  requiredRevision?: bigint;
}

/** The forms that are before the user's eyes. */
const inFront = new Set<string>();

interface FormOptions<Fields, Source> {
  /** What the form changes, for example `["being", beingId]`. */
  about: readonly unknown[];
  /** The fields without the user's changes. */
  stored: Fields;
  /** What `stored` is made from, where the server wants to know which state was changed. */
  source?: Source;
  /** Each save makes another thing: the next begins with the stored fields again. */
  isNew?: boolean;
  /** In place of comparing each field with the stored one. */
  hasChanges?(edits: Partial<Fields>): boolean;
  /** Where the page leads once its changes are saved. */
  goBack?(): void;
}

interface SaveOptions {
  patienceMs?: number;
  /** What a page in front does then, if nothing was changed meanwhile; otherwise it leaves. */
  onSaved?(): void;
}

export function useForm<Fields extends object, Source = unknown>(options: FormOptions<Fields, Source>) {
  const { about, stored: known, source, isNew = false, hasChanges, goBack = () => undefined } = options;
  const key = JSON.stringify(about);
  const changes = useChanges((all) => all[key]) ?? untouched;
  const edits = changes.edits as Partial<Fields>;
  const isSaving = changes.saving !== undefined;
  const update = (change: Partial<Changes>) =>
    useChanges.setState((all) => ({ [key]: { ...(all[key] ?? untouched), ...change } }));
  const current = () => useChanges.getState()[key] ?? untouched;

  // What the server has taken shows until the server itself tells of it.
  const [taken, setTaken] = useState<{ key: string; fields: Partial<Fields>; before: Fields }>();
  const stored = taken?.key === key ? withTaken(known, taken) : known;

  const isStored = (field: string, value: unknown) => isSame(value, (stored as Record<string, unknown>)[field]);
  const isChanged = hasChanges ? hasChanges(edits) : Object.entries(edits).some((edit) => !isStored(...edit));
  const guard = useLeaveGuard(isChanged && changes.edits !== changes.saving);
  const address = useCurrentRouteInfo()?.pathnameWithParams;
  const isOnTop = useScreenFocused();
  const page = useRef({ isOnTop: false, leave: () => {} });
  useEffect(() => {
    page.current = { isOnTop, leave: () => guard.leave(goBack) };
  });
  useEffect(() => {
    if (!isOnTop) return;
    inFront.add(key);
    return () => {
      inFront.delete(key);
      page.current.isOnTop = false;
    };
  }, [key, isOnTop]);

  const tell = (failure: string) =>
    inFront.has(key) || !address
      ? showFeedback({ kind: "error", text: failure })
      : tellElsewhere("error", `${failure}\n${t("common.changesKept")}`, address as Href);

  /** Resolves to whether the server has the changes. */
  async function save(
    run: (client: CompanionClient, edits: Partial<Fields>) => Promise<Saved>,
    failureKey: string,
    { patienceMs, onSaved = () => page.current.leave() }: SaveOptions = {},
  ): Promise<boolean> {
    const { edits, saving, toast } = current();
    if (saving) return false;
    const sent: Partial<Fields> = { ...edits };
    // Otherwise it would still speak of a failure when this try has gone well.
    feedback.remove(toast);
    update({ edits: sent, saving: sent, failure: "" });
    const session = currentSession();
    const answer = await askServer((client) => run(client, sent), patienceMs);
    const isSaved = answer.kind === "answered" && answer.data.ok !== false;
    if (isSaved) {
      // The change is safe on the server: a device that can't catch up now says so and goes on.
      await reachRevision(answer.data.requiredRevision ?? 0n).catch(() => {
        if (session.holds()) showFeedback({ kind: "warning", text: t("errors.local.savedOffline") });
      });
    }
    if (answer.kind === "ended" || !session.holds()) {
      if (current().saving === sent) update({ saving: undefined });
      return false;
    }
    if (!isSaved) {
      const { reason, isShown = false } = answer.kind === "answered" ? answer.data : {};
      const failure = reason || companionRPCErrorMessage(answer.kind === "failed" && answer.failure, failureKey);
      update({ saving: undefined, failure, toast: isShown && inFront.has(key) ? 0 : tell(failure) });
      return false;
    }
    const now = current().edits;
    const rest = Object.entries(now).filter(([field, value]) => value !== sent[field as keyof Fields]);
    update({ saving: undefined, edits: Object.fromEntries(rest), seen: undefined });
    if (!isNew) setTaken({ key, fields: sent, before: known });
    if (page.current.isOnTop && rest.length === 0) onSaved();
    return true;
  }

  const drop = () => update({ edits: current().saving ?? {}, failure: "", seen: undefined });
  return {
    draft: { ...stored, ...edits },
    edits,
    /** Something isn't on the server yet. */
    isChanged,
    isSaving,
    /** Why the last save failed, until the next one; a toast tells it as well. */
    failure: changes.failure,
    /** What the changes are made from. */
    source: (changes.seen as Source | undefined) ?? source,
    /** Without fields it only begins: with what the user sees now, though it may change before they are done. */
    change(more: Partial<Fields>) {
      const { edits, saving, seen = source } = current();
      const next = Object.entries({ ...edits, ...more });
      // What was changed back follows the server again.
      const isEdit = ([field, value]: [string, unknown]) => saving || !(field in more) || !isStored(field, value);
      update({ edits: Object.fromEntries(next.filter(isEdit)), seen });
    },
    save,
    /** Gives the changes up. */
    drop,
    /** Leaves without a question; whoever has gone on already stays where they are. */
    leave(goElsewhere = goBack) {
      drop();
      if (page.current.isOnTop) guard.leave(goElsewhere);
    },
    /** For ways that leave the changes but not the page: goes on, or asks first. */
    ask: guard.ask,
    /** For `UnsavedDialog`. */
    question: {
      visible: guard.isAsking,
      isSaving,
      onStay: guard.stay,
      onLeave() {
        drop();
        guard.leave(goBack);
      },
    },
  };
}
