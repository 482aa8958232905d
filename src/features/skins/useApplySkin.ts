import { useRef, useState } from "react";
import { companionRPCErrorMessage, hadNoAnswer } from "@/core/rpc/failureTexts";
import { isPresetSkin } from "@/skins/assets/presets";
import type { SkinRecord } from "@/skins/workspace/state";
import { applySkin } from "@/skins/workspace/workspace";
import { isStudioOpen } from "./SkinStudioAccess";

/** Puts a skin on the whole app, one at a time. `onFailed` gets what the user should read. */
export function useApplySkin(onFailed: (message: string) => void) {
  const [applyingId, setApplyingId] = useState<string>();
  const isRunning = useRef(false);
  const apply = async ({ id, revision }: SkinRecord) => {
    const isOwn = id !== "system" && !isPresetSkin(id);
    if (isRunning.current || (isOwn && !isStudioOpen())) return;
    isRunning.current = true;
    setApplyingId(id);
    await applySkin(id, revision).catch((failure: unknown) => {
      const reason = hadNoAnswer(failure) ? "errors.local.serverUnavailable" : "skinStudio.failed";
      onFailed(companionRPCErrorMessage(failure, reason));
    });
    isRunning.current = false;
    setApplyingId(undefined);
  };
  return { applyingId, apply };
}
