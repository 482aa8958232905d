import { useRef, useState } from "react";
import { isPresetSkin } from "@/skins/assets/presets";
import type { SkinRecord } from "@/skins/workspace/state";
import { applySkin } from "@/skins/workspace/workspace";
import { isStudioOpen } from "./SkinStudioAccess";

/** Puts a skin on the whole app, one at a time. */
export function useApplySkin(onFailed: () => void) {
  const [applyingId, setApplyingId] = useState<string>();
  const isRunning = useRef(false);
  const apply = async ({ id, revision }: SkinRecord) => {
    const isOwn = id !== "system" && !isPresetSkin(id);
    if (isRunning.current || (isOwn && !isStudioOpen())) return;
    isRunning.current = true;
    setApplyingId(id);
    await applySkin(id, revision).catch(onFailed);
    isRunning.current = false;
    setApplyingId(undefined);
  };
  return { applyingId, apply };
}
