import { useEffect, useEffectEvent, useRef, useState } from "react";
import { showFeedback } from "@/core/feedback/feedback";
import { translatorFor } from "@/core/i18n";
import type { ProductSurveyConfig, ProductSurveyState } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { appState } from "@/platform/appState";
import { systemClock } from "@/platform/clock";
import { useAppActive } from "@/ui/page";
import { pruneAnswers, type SurveyAnswers } from "./surveyRules";
import { ActiveTime, SurveySaves } from "./surveySaves";

const t = translatorFor("zh-CN");

const SAVE_AFTER_MS = 800;
const SAVE_EVERY_MS = 15_000;

export type OpenSurvey = {
  config: ProductSurveyConfig;
  state: ProductSurveyState;
  onState: (state: ProductSurveyState) => void;
};

/** The answers of an open form. They save themselves: after a pause, now and then, and when the app is left. */
export function useSurveyAnswers({ config, state, onState }: OpenSurvey) {
  const [{ time, saves }] = useState(() => {
    const time = new ActiveTime(() => performance.now());
    return { time, saves: new SurveySaves(config.id, state, time) };
  });
  const [answers, setAnswers] = useState(() => pruneAnswers(config, state.answers));
  const [savedText, setSavedText] = useState(() => JSON.stringify(answers));
  /** Why saving has stopped until the answers are loaded again; empty otherwise. */
  const [conflict, setConflict] = useState("");
  const [isBusy, run] = useOneAtATime();
  const isMounted = useIsMounted();
  const isActive = useAppActive();
  const hasComplained = useRef(false);

  const answersText = JSON.stringify(answers);
  const isSaved = answersText === savedText;
  const isOpen = config.enabled && state.submittedAt === "" && conflict === "";

  /**
   * Saves the answers. Automatic saves report only their first failure: offline, the same error would otherwise appear
   * after every pause. Saves that the user asked for (`isAsked`) always report it.
   */
  async function save({ submit = false, isAsked = false } = {}): Promise<boolean> {
    const result = await saves.save(answers, submit);
    if (!isMounted()) return false;
    if (result.kind === "saved") {
      hasComplained.current = false;
      setSavedText(answersText);
      onState(result.state);
    } else if (result.kind === "conflict") {
      setConflict(t("productSurvey.conflict"));
    } else if (result.kind === "failed") {
      // The server may have saved these answers all the same. If the user goes back to the earlier ones, those must be
      // saved again.
      setSavedText("");
      if (isAsked || !hasComplained.current) showFeedback({ kind: "error", text: t("productSurvey.error") });
      hasComplained.current = true;
    }
    return result.kind === "saved";
  }

  /** Replaces the answers by those on the server. */
  async function reload(): Promise<SurveyAnswers | undefined> {
    const latest = await saves.reload();
    if (!isMounted()) return undefined;
    if (!latest) {
      setConflict(t("productSurvey.error"));
      return undefined;
    }
    const held = pruneAnswers(config, latest.answers);
    setConflict("");
    setAnswers(held);
    setSavedText(JSON.stringify(held));
    onState(latest);
    return held;
  }

  const saveByItself = useEffectEvent(() => void save());
  useEffect(() => {
    if (!isOpen || isBusy || isSaved) return;
    const timer = systemClock.setTimeout(() => saveByItself(), SAVE_AFTER_MS);
    return () => systemClock.clearTimeout(timer);
  }, [isOpen, isBusy, isSaved, answersText]);
  useEffect(() => {
    if (!isOpen) return;
    const timer = systemClock.setInterval(() => appState.isActive() && saveByItself(), SAVE_EVERY_MS);
    const stopFollowing = appState.subscribe((active) => !active && saveByItself());
    return () => {
      systemClock.clearInterval(timer);
      stopFollowing();
    };
  }, [isOpen]);
  useEffect(() => () => saves.close(), [saves]);
  useEffect(() => {
    time.run(isOpen && isActive);
    return () => time.run(false);
  }, [time, isOpen, isActive]);

  return {
    answers,
    change: (next: SurveyAnswers) => setAnswers(pruneAnswers(config, next)),
    isSaved,
    conflict,
    save,
    reload,
    /** True while a step runs: the questions are disabled then. */
    isBusy,
    run,
  };
}
