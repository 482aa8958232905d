import { useEffect, useRef, useState } from "react";
import { t } from "@/core/i18n";
import {
  clearOnboardingAvatarRecoveryDraft,
  loadOnboardingAvatarRecoveryDraft,
  saveOnboardingAvatarRecoveryDraft,
} from "@/data/pickerRecovery";
import { systemClock } from "@/platform/clock";
import { useAppStore } from "@/session/store";
import { recoveryOf, restoreLegacyDraft, type LegacyDraft, type LegacyEditor } from "./legacyDraft";

const SAVE_AFTER_MS = 400;

function blankDraft(): LegacyDraft {
  const { me, legacyDisplayName } = useAppStore.getState();
  return {
    step: "letter",
    preferredName: me?.preferredName || legacyDisplayName || t("onboarding.defaultPreferredName"),
    timeZone: "Asia/Shanghai",
    preferenceText: me?.preferenceText ?? "",
    importHistory: true,
    being: { name: t("onboarding.defaultBeingName"), description: "", instruction: "" },
  };
}

/**
 * What the user has entered so far. It is stored after every change, so it survives if the app is killed at any moment.
 */
export function useLegacyDraft(userId: string | null) {
  const [draft, setDraft] = useState(blankDraft);
  const [editor, setEditor] = useState<LegacyEditor>();
  const [readyFor, setReadyFor] = useState<string>();
  const isReady = userId !== null && readyFor === userId;
  const isOver = useRef(false);

  useEffect(() => {
    if (!userId) return;
    let shown = true;
    async function resume(): Promise<void> {
      const saved = await loadOnboardingAvatarRecoveryDraft();
      if (saved?.flow !== "legacy" || saved.userId !== userId) return;
      const restored = await restoreLegacyDraft(saved);
      if (!shown) return;
      setDraft(restored.draft);
      setEditor(restored.editor);
    }
    // If the draft can't be read, the user has to type a few words again, but still gets into the app.
    void resume()
      .catch(() => undefined)
      .then(() => shown && setReadyFor(userId));
    return () => {
      shown = false;
    };
  }, [userId]);

  const keep = async (open?: LegacyEditor) => {
    if (userId && !isOver.current) await saveOnboardingAvatarRecoveryDraft(recoveryOf(draft, userId, open));
  };
  const keepLatest = useRef(keep);
  useEffect(() => {
    keepLatest.current = keep;
  });
  useEffect(() => {
    if (!isReady) return;
    const timer = systemClock.setTimeout(() => void keepLatest.current().catch(() => undefined), SAVE_AFTER_MS);
    return () => systemClock.clearTimeout(timer);
  }, [isReady, draft]);

  return {
    draft,
    isReady,
    change: (part: Partial<LegacyDraft>) => setDraft((current) => ({ ...current, ...part })),
    /** The editor whose picker was open when the app ended. */
    editor,
    openEditor: setEditor,
    beforeChoose: (open: LegacyEditor) => keep(open).catch(() => undefined),
    settled() {
      setEditor(undefined);
      void keep().catch(() => undefined);
    },
    async finish() {
      isOver.current = true;
      await clearOnboardingAvatarRecoveryDraft().catch(() => undefined);
    },
  };
}
