import { useEffect, useRef, useState } from "react";
import { View } from "react-native";
import { showFeedback } from "@/core/feedback/feedback";
import { translatorFor } from "@/core/i18n";
import type {
  ProductSurveyConfig,
  ProductSurveyQuestion,
  ProductSurveyState,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { appState } from "@/platform/appState";
import { systemClock } from "@/platform/clock";
import {
  PageFooter,
  PrimaryButton,
  ProductButton,
  ProductHeader,
  ProductPage,
  ProductText,
  ScrollArea,
} from "@/ui/kit";
import { useAppActive } from "@/ui/page";
import { ConfirmDialog, FeedbackModal } from "@/ui/sheets";
import { SurveyQuestion } from "./SurveyQuestion";
import { choicesOf, pruneAnswers, resumeSection, toggleChoice, visibleQuestions, withReward } from "./surveyRules";
import { ActiveTime, SurveySaves } from "./surveySaves";

const t = translatorFor("zh-CN");

const SAVE_AFTER_MS = 800;
const SAVE_EVERY_MS = 15_000;

type SurveyFormProps = {
  config: ProductSurveyConfig;
  state: ProductSurveyState;
  onState: (state: ProductSurveyState) => void;
  onClose: () => void;
};

/** The survey, a page for each section. Answers are saved on the way, so that one can stop and go on later. */
export function SurveyForm({ config, state, onState, onClose }: SurveyFormProps) {
  const { enabled, reward, sections } = config;
  const [{ time, saves }] = useState(() => {
    const time = new ActiveTime(() => performance.now());
    return { time, saves: new SurveySaves(config.id, state.revision, state.submittedAt !== "", time) };
  });
  const [answers, setAnswers] = useState(() => pruneAnswers(config, state.answers));
  const [section, setSection] = useState(() => resumeSection(config, state.answers));
  const [savedText, setSavedText] = useState(() => JSON.stringify(pruneAnswers(config, state.answers)));
  const [isBusy, setBusy] = useState(false);
  const [message, setMessage] = useState("");
  const [hasConflict, setConflict] = useState(false);
  /** "failed": what was answered last couldn't be saved, and the user may leave all the same. */
  const [exit, setExit] = useState<"none" | "asking" | "failed">("none");
  const isMounted = useIsMounted();
  const isActive = useAppActive();

  const isFinished = state.submittedAt !== "";
  const isOpen = enabled && !isFinished && !hasConflict;
  const answersText = JSON.stringify(answers);
  const isSaved = answersText === savedText;
  const questions = visibleQuestions(config, answers);
  const isLast = section >= sections.length - 1;
  const hasComplained = useRef(false);

  /** Without a connection every pause would say the same again: only who presses is told each time. */
  async function save({ submit = false, isAsked = false } = {}): Promise<boolean> {
    const result = await saves.save(answers, submit);
    if (!isMounted()) return false;
    if (result.kind === "saved") {
      hasComplained.current = false;
      setSavedText(answersText);
      onState(result.state);
    } else if (result.kind === "conflict") {
      setConflict(true);
      setMessage(t("productSurvey.conflict"));
    } else if (result.kind === "failed" && (isAsked || !hasComplained.current)) {
      hasComplained.current = true;
      showFeedback({ kind: "error", text: t("productSurvey.error") });
    }
    return result.kind === "saved";
  }

  const saveNow = useRef(save);
  useEffect(() => {
    saveNow.current = save;
  });
  useEffect(() => () => saves.close(), [saves]);
  useEffect(() => {
    time.run(isOpen && isActive);
    return () => time.run(false);
  }, [time, isOpen, isActive]);
  useEffect(() => {
    if (!isOpen || isBusy || isSaved) return;
    const timer = systemClock.setTimeout(() => void saveNow.current(), SAVE_AFTER_MS);
    return () => systemClock.clearTimeout(timer);
  }, [isOpen, isBusy, isSaved, answersText]);
  useEffect(() => {
    if (!isOpen) return;
    const timer = systemClock.setInterval(() => appState.isActive() && void saveNow.current(), SAVE_EVERY_MS);
    const stopFollowing = appState.subscribe((active) => !active && void saveNow.current());
    return () => {
      systemClock.clearInterval(timer);
      stopFollowing();
    };
  }, [isOpen]);

  /** One thing at a time; the questions rest meanwhile. */
  async function whileBusy(step: () => Promise<void>) {
    if (isBusy) return;
    setBusy(true);
    await step();
    if (isMounted()) setBusy(false);
  }

  const goTo = (target: number, submit = false) =>
    whileBusy(async () => {
      if (!(await save({ submit, isAsked: true })) || !isMounted()) return;
      setMessage("");
      if (!submit) setSection(target);
    });

  function goOn() {
    const asked = isLast ? questions : questions.filter((question) => question.section === section);
    const open = asked.find(({ id, optional }) => !optional && choicesOf(answers, id).length === 0);
    if (!open) return void goTo(section + 1, isLast);
    setSection(open.section);
    setMessage(t("productSurvey.required", { question: open.title?.zh }));
  }

  const reload = () =>
    whileBusy(async () => {
      const latest = await saves.reload();
      if (!isMounted()) return;
      if (!latest) return setMessage(t("productSurvey.error"));
      const held = pruneAnswers(config, latest.answers);
      setConflict(false);
      setMessage("");
      setAnswers(held);
      setSavedText(JSON.stringify(held));
      setSection(resumeSection(config, held));
      onState(latest);
    });

  function press(question: ProductSurveyQuestion, option: string) {
    const choices = toggleChoice(question, choicesOf(answers, question.id), option);
    if (!choices) return setMessage(t("productSurvey.limit", { count: question.maxChoices }));
    setMessage("");
    setAnswers(pruneAnswers(config, { ...answers, [question.id]: { choices, text: "", note: "" } }));
  }

  function leave() {
    if (isBusy) return;
    if (isFinished || !enabled) onClose();
    else setExit("asking");
  }

  const saveAndLeave = () =>
    whileBusy(async () => {
      const isDone = await save();
      if (!isMounted()) return;
      if (isDone) onClose();
      else setExit("failed");
    });

  const status = isBusy ? "saving" : isSaved ? "saved" : "unsaved";
  return (
    <FeedbackModal visible animationType="slide" statusBarTranslucent navigationBarTranslucent onRequestClose={leave}>
      <ProductPage>
        <ProductHeader title={t("productSurvey.title")} backIcon="x" onBack={leave} />
        {isFinished || !enabled ? (
          <View className="flex-1 items-center justify-center gap-6 px-8">
            <ProductText className="text-center" style={{ fontSize: 18, lineHeight: 28 }}>
              {isFinished
                ? t(state.rewardStatus === "credited" ? "productSurvey.credited" : "productSurvey.pending", {
                    reward: state.rewardAmount,
                  })
                : t("productSurvey.closed")}
            </ProductText>
            <PrimaryButton label={t("productSurvey.done")} onPress={onClose} />
          </View>
        ) : (
          <>
            <View className="gap-1 px-5 pb-3">
              <ProductText role="caption" tone="secondary">
                {`${t("productSurvey.progress", { step: section + 1, total: sections.length })} · ${t(`productSurvey.${status}`)}`}
              </ProductText>
              <ProductText role="title" accessibilityRole="header" style={{ fontSize: 20, lineHeight: 28 }}>
                {sections[section]?.zh ?? ""}
              </ProductText>
            </View>
            <ScrollArea key={section} className="flex-1" contentContainerClassName="gap-7 p-5">
              {section === 0 && (
                <ProductText role="caption" tone="secondary">
                  {`${t("productSurvey.privacy")}\n${withReward(config.disclosure?.zh, reward)}`.trim()}
                </ProductText>
              )}
              {questions
                .filter((question) => question.section === section)
                .map((question) => (
                  <SurveyQuestion
                    key={question.id}
                    question={question}
                    choices={choicesOf(answers, question.id)}
                    disabled={isBusy || hasConflict}
                    onPress={(option) => press(question, option)}
                  />
                ))}
            </ScrollArea>
            <PageFooter className="gap-3">
              {message !== "" && (
                <ProductText role="caption" tone="danger" accessibilityRole="alert">
                  {message}
                </ProductText>
              )}
              {hasConflict ? (
                <PrimaryButton label={t("productSurvey.reload")} disabled={isBusy} onPress={() => void reload()} />
              ) : (
                <View className="flex-row gap-3">
                  {section > 0 && (
                    <ProductButton
                      variant="secondary"
                      label={t("productSurvey.previous")}
                      action={{ disabled: isBusy, onPress: () => void goTo(section - 1) }}
                    />
                  )}
                  <View className="flex-1">
                    <PrimaryButton
                      label={t(isLast ? "productSurvey.submit" : "productSurvey.next", { reward })}
                      disabled={isBusy}
                      onPress={goOn}
                    />
                  </View>
                </View>
              )}
            </PageFooter>
          </>
        )}
      </ProductPage>
      <ConfirmDialog
        visible={exit !== "none"}
        title={t("productSurvey.exitTitle")}
        message={t(exit === "failed" ? "productSurvey.leaveUnsavedMessage" : "productSurvey.exitMessage", { reward })}
        cancelLabel={t("productSurvey.keepEditing")}
        confirmLabel={t(
          isBusy
            ? "productSurvey.saving"
            : exit === "failed"
              ? "productSurvey.leaveUnsaved"
              : "productSurvey.saveAndExit",
        )}
        confirmDisabled={isBusy}
        onCancel={() => !isBusy && setExit("none")}
        onConfirm={() => (exit === "failed" || isFinished || !enabled ? onClose() : void saveAndLeave())}
      />
    </FeedbackModal>
  );
}
