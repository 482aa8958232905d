import { useEffect, useRef, useState } from "react";
import { ActivityIndicator, Pressable, View, type ScrollViewInstance } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { HippocampusState, Questionnaire } from "@/core/rpc/gen/companion/v1/companion_pb";
import { formatInZone } from "@/core/shared/zonedDates";
import { useTimeZone } from "@/session/useTimeZone";
import { PresentationIcon } from "@/slots/seam";
import { ChoiceChip, ProductText, ScrollArea } from "@/ui/kit";
import { useTitleFont, type HippocampusPalette } from "../frame/palette";
import { GuessingGame, type Guesses } from "./GuessingGame";
import { AllQuestionnaires, countText, PanelButton, type ShareResult } from "./questionnaireParts";
import { RoleDossier } from "./RoleDossier";

const VIEWS = ["dossier", "answers", "history"] as const;
/** The personality type has a page of its own. */
const TYPE_TEST = { id: "mbti", questionCount: 24 };

type QuestionnairePanelProps = {
  data: HippocampusState;
  name: string;
  /** The open questionnaire; the list without one. */
  selected: string;
  onSelect: (id: string) => void;
  palette: HippocampusPalette;
  assessing: boolean;
  /** The page is at work: nothing new can begin. */
  busy: boolean;
  /** False while the price is unknown. */
  canAssess: boolean;
  onAssess: () => void;
  onShare: ShareResult;
  onMBTI: () => void;
};

/** The other questionnaires that a being can answer, with their results. */
export function QuestionnairePanel(props: QuestionnairePanelProps) {
  const { data, selected } = props;
  const open = data.questionnaires.find(({ id }) => id === selected);
  const newest = data.assessmentHistory.find(({ questionnaireId }) => questionnaireId === selected)?.id;
  // Kept here, so that the user's guesses survive switching to another questionnaire and new test runs.
  const [guesses, setGuesses] = useState<Guesses>({});
  if (!open) return <QuestionnaireList {...props} />;
  return <OpenQuestionnaire key={`${selected} ${newest}`} {...props} {...{ open, guesses, setGuesses }} />;
}

function QuestionnaireList({ data, palette, onSelect, onMBTI }: QuestionnairePanelProps) {
  const { t } = useTranslation();
  const fontFamily = useTitleFont();
  const typeTest = { ...TYPE_TEST, title: t("questionnaire.mbti"), subtitle: t("questionnaire.mbtiSubtitle") };
  return (
    <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[680px] gap-3 self-center px-5 pb-8 pt-4">
      {[typeTest, ...data.questionnaires].map((one, index) => (
        <Pressable
          key={one.id}
          accessibilityRole="button"
          onPress={() => (one === typeTest ? onMBTI() : onSelect(one.id))}
          className="gap-1 rounded-3xl p-5 active:opacity-65"
          style={{ backgroundColor: palette.panel }}
        >
          <View className="flex-row justify-between">
            <ProductText style={{ color: palette.warmText, fontFamily: "Newsreader_500Medium_Italic", fontSize: 16 }}>
              {String(index + 1).padStart(2, "0")}
            </ProductText>
            <ProductText role="caption" tone="muted">
              {countText(one, t)}
            </ProductText>
          </View>
          <ProductText style={{ fontFamily, fontSize: 23, lineHeight: 32 }}>{one.title}</ProductText>
          <View className="flex-row items-end justify-between gap-4">
            <ProductText tone="secondary" className="shrink">
              {one.subtitle}
            </ProductText>
            <PresentationIcon name="arrow-right" size={18} color={palette.warm} />
          </View>
        </Pressable>
      ))}
    </ScrollArea>
  );
}

type OpenQuestionnaireProps = QuestionnairePanelProps & {
  open: Questionnaire;
  guesses: Guesses;
  setGuesses: (guesses: Guesses) => void;
};

function OpenQuestionnaire(props: OpenQuestionnaireProps) {
  const { data, name, selected, onSelect, palette, assessing, busy, canAssess, onAssess, onShare } = props;
  const { open, guesses, setGuesses } = props;
  const { t } = useTranslation();
  const fontFamily = useTitleFont();
  const [runId, setRunId] = useState("");
  const [view, setView] = useState<(typeof VIEWS)[number]>("dossier");
  const [index, setIndex] = useState(0);
  const [isNamed, setNamed] = useState(false);
  const scroll = useRef<ScrollViewInstance>(null);
  useEffect(() => scroll.current?.scrollTo({ y: 0, animated: false }), [view, index]);

  const runs = data.assessmentHistory.filter(({ questionnaireId }) => questionnaireId === selected);
  const run = runs.find(({ id }) => id === runId) ?? runs[0];
  return (
    <ScrollArea
      ref={scroll}
      className="flex-1"
      contentContainerClassName="w-full max-w-[680px] gap-5 self-center px-5 pb-8 pt-2"
    >
      <View>
        <AllQuestionnaires palette={palette} onPress={() => onSelect("")} />
        <ProductText accessibilityRole="header" style={{ fontFamily, fontSize: 28, lineHeight: 38 }}>
          {open.title}
        </ProductText>
        <ProductText tone="secondary">{`${open.subtitle} · ${countText(open, t)}`}</ProductText>
      </View>
      {assessing && (
        <View
          aria-live="polite"
          className="flex-row items-center gap-3 rounded-2xl p-4"
          style={{ backgroundColor: palette.soft }}
        >
          <ActivityIndicator size="small" color={palette.warm} />
          <ProductText className="shrink">{t("questionnaire.working", { name })}</ProductText>
        </View>
      )}
      {run && (
        <View className="flex-row flex-wrap gap-2">
          {VIEWS.map((one) => (
            <ChoiceChip
              key={one}
              label={t(`questionnaire.${one}`)}
              selected={one === view}
              onPress={() => setView(one)}
            />
          ))}
        </View>
      )}
      {run && view === "dossier" && (
        <RoleDossier
          run={run}
          palette={palette}
          busy={busy}
          isNamed={isNamed}
          onNamed={setNamed}
          onShare={onShare}
          onRead={(place, key) => {
            setGuesses({ ...guesses, [key]: { ...guesses[key], isRevealed: true } });
            setIndex(place);
            setView("answers");
          }}
        />
      )}
      {run && view === "answers" && (
        <GuessingGame {...{ run, index, palette, busy, guesses, onShare }} onGuess={setGuesses} onMove={setIndex} />
      )}
      {view === "history" && (
        <View className="gap-2.5">
          {runs.map((one) => (
            <PastRun
              key={one.id}
              run={one}
              palette={palette}
              onPress={() => {
                setRunId(one.id);
                setIndex(0);
                setView("dossier");
              }}
            />
          ))}
        </View>
      )}
      {!assessing && (
        <View className="gap-2">
          <PanelButton
            primary
            palette={palette}
            label={t(run ? "questionnaire.again" : "questionnaire.start")}
            disabled={busy || !canAssess}
            onPress={onAssess}
          />
          {!canAssess && (
            <ProductText role="caption" tone="secondary" className="text-center">
              {t("questionnaire.unpriced")}
            </ProductText>
          )}
        </View>
      )}
    </ScrollArea>
  );
}

type PastRunProps = {
  run: HippocampusState["assessmentHistory"][number];
  palette: HippocampusPalette;
  onPress: () => void;
};

function PastRun({ run, palette, onPress }: PastRunProps) {
  const { t, language } = useTranslation();
  const timeZone = useTimeZone();
  const time = formatInZone(Number(run.createdAt), timeZone, language, {
    ...{ year: "numeric", month: "short", day: "numeric" },
    ...{ hour: "2-digit", minute: "2-digit" },
  });
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      className="gap-1 rounded-2xl px-4 py-3.5 active:opacity-65"
      style={{ backgroundColor: palette.panel }}
    >
      <ProductText role="label">{run.roleName}</ProductText>
      <ProductText role="caption" tone="muted">
        {`${time} · ${t(run.current ? "questionnaire.current" : "questionnaire.earlier")}`}
      </ProductText>
    </Pressable>
  );
}
