import { useRef, useState } from "react";
import { companionRPCErrorMessage, hadNoAnswer } from "@/core/rpc/failureTexts";
import { textOfFailure } from "@/core/shared/text";
import { isPresetSkin } from "@/skins/assets/presets";
import { useSkinStore, type SkinRecord } from "@/skins/workspace/state";
import { applySkin } from "@/skins/workspace/workspace";
import { isStudioOpen } from "./SkinStudioAccess";

/** Text key of a failure. Suggests trying again only if the server or a download couldn't be reached. */
function reasonKey(failure: unknown, skinId: string): string {
  if (useSkinStore.getState().compatibility[skinId]?.status === "invalid") return "skinStudio.repairFirst";
  const isUnreachable = hadNoAnswer(failure) || textOfFailure(failure) === "ASSET_DOWNLOAD_FAILED";
  return isUnreachable ? "errors.local.serverUnavailable" : "skinStudio.failed";
}

/** Applies a skin to the whole app, one at a time. `onFailed` receives the text to show. */
export function useApplySkin(onFailed: (message: string) => void) {
  const [applyingId, setApplyingId] = useState<string>();
  const isRunning = useRef(false);
  const apply = async ({ id, revision }: SkinRecord) => {
    const isOwn = id !== "system" && !isPresetSkin(id);
    if (isRunning.current || (isOwn && !isStudioOpen())) return;
    isRunning.current = true;
    setApplyingId(id);
    await applySkin(id, revision).catch((failure: unknown) =>
      onFailed(companionRPCErrorMessage(failure, reasonKey(failure, isOwn ? id : ""))),
    );
    isRunning.current = false;
    setApplyingId(undefined);
  };
  return { applyingId, apply };
}
