import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { AssessmentAnswer, PersonalityAssessment } from "@/core/rpc/gen/companion/v1/companion_pb";
import { PresentationIcon } from "@/slots/seam";
import { ProductButton, ProductText, ScrollArea } from "@/ui/kit";
import { useTitleFont, type HippocampusPalette } from "../frame/palette";
import { PersonalityImprint } from "../frame/PersonalityImprint";
import { choiceRows, markerPlace, preferencePairs, SCORE_SCALE } from "./scales";

type PersonalityCardProps = {
  assessment?: PersonalityAssessment;
  name: string;
  palette: HippocampusPalette;
  /** The page is at work: nothing new can begin. */
  busy: boolean;
  assessing: boolean;
  /** False while the price is unknown. */
  canAssess: boolean;
  onAssess: () => void;
  onShare?: () => void;
  sharing: boolean;
};

/** Who a being is, by its own answers. */
export function PersonalityCard(props: PersonalityCardProps) {
  const { assessment, name, palette, busy, assessing, canAssess, onAssess } = props;
  const { t } = useTranslation();
  const label = assessing ? "hippocampus.assessing" : assessment ? "hippocampus.reassess" : "hippocampus.assess";
  return (
    <>
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[680px] grow gap-7 self-center px-6 py-6">
        {assessment ? (
          <Result {...props} assessment={assessment} />
        ) : (
          <View className="flex-1 items-center justify-center gap-5">
            <PersonalityImprint palette={palette} />
            <ProductText role="heading" className="text-center">
              {t("hippocampus.assessTitle", { name })}
            </ProductText>
          </View>
        )}
      </ScrollArea>
      <View className="w-full max-w-[680px] self-center px-5 pb-4 pt-2">
        <ProductButton
          busy={assessing}
          label={t(label, { name })}
          action={{ disabled: busy || !canAssess, onPress: onAssess }}
        />
      </View>
    </>
  );
}

function Result(props: PersonalityCardProps & { assessment: PersonalityAssessment }) {
  const { assessment, palette, busy, onShare, sharing } = props;
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const fontFamily = useTitleFont();
  const { typeCode, reaction } = assessment;
  return (
    <>
      <View className="items-center gap-1.5">
        <ProductText
          aria-live="polite"
          style={{ fontFamily: "Newsreader_500Medium", fontSize: 58, letterSpacing: 4, lineHeight: 68 }}
        >
          {typeCode}
        </ProductText>
        <ProductText style={{ color: palette.warmText, fontFamily, fontSize: 19, lineHeight: 28 }}>
          {t(`hippocampus.types.${typeCode}`, { defaultValue: "" })}
        </ProductText>
        <ProductText selectable tone="secondary" className="pt-1 text-center">
          {reaction || t(`hippocampus.typeTaglines.${typeCode}`, { defaultValue: "" })}
        </ProductText>
      </View>
      <View className="gap-4">
        {preferencePairs.map((pair, index) => (
          <Scale key={pair} pair={index} assessment={assessment} palette={palette} />
        ))}
      </View>
      <View className="flex-row flex-wrap justify-center gap-2">
        <ProductButton
          compact
          pill
          variant="secondary"
          label={t(isOpen ? "hippocampus.hideAnswers" : "hippocampus.seeAnswers")}
          action={{ accessibilityState: { expanded: isOpen }, onPress: () => setOpen(!isOpen) }}
        />
        {onShare && (
          <ProductButton
            compact
            pill
            variant="secondary"
            icon="share"
            label={t(sharing ? "hippocampus.posterRendering" : "hippocampus.sharePoster")}
            action={{
              accessibilityLabel: t("hippocampus.sharePoster"),
              disabled: sharing || busy,
              onPress: onShare,
            }}
          />
        )}
      </View>
      {isOpen && <Details {...props} />}
    </>
  );
}

type ScaleProps = { pair: number; assessment: PersonalityAssessment; palette: HippocampusPalette };

function Scale({ pair, assessment, palette }: ScaleProps) {
  const { t } = useTranslation();
  const nameOf = (letter = "") => t(`hippocampus.preferences.${letter}`, { defaultValue: letter });
  const [left, right] = preferencePairs[pair]!;
  const place = markerPlace(assessment, pair);
  const chosen = nameOf(assessment.typeCode[pair]);
  const score = assessment.dimensionScores[pair];
  if (place === undefined) {
    return (
      <ProductText className="text-center" style={{ color: palette.warmText }}>
        {chosen}
      </ProductText>
    );
  }
  return (
    <View className="gap-2">
      <View className="flex-row justify-between">
        <ProductText role="caption">{nameOf(left)}</ProductText>
        <ProductText role="caption">{nameOf(right)}</ProductText>
      </View>
      <View accessible accessibilityLabel={`${chosen} ${score}/${SCORE_SCALE}`} className="h-3 justify-center">
        <View className="h-0.5 rounded-full" style={{ backgroundColor: palette.line }} />
        <View
          className="absolute size-3 rounded-full"
          style={{ backgroundColor: palette.warm, left: `${place}%`, marginLeft: -6 }}
        />
      </View>
      {score === SCORE_SCALE / 2 && (
        <ProductText role="caption" tone="muted" className="text-center">
          {t("hippocampus.dimensionTie")}
        </ProductText>
      )}
    </View>
  );
}

function Details({ assessment, name, palette }: PersonalityCardProps & { assessment: PersonalityAssessment }) {
  const { t } = useTranslation();
  const { genderChoice, genderNote, description, tags, userTypeGuess, userTypeReason, current, answers } = assessment;
  const gender = genderChoice && t(`hippocampus.genderOptions.${genderChoice}`, { defaultValue: genderChoice });
  return (
    <View className="gap-5">
      {gender !== "" && (
        <ProductText>
          {`${t("hippocampus.genderTitle")} ${[gender, genderNote].filter(Boolean).join(" · ")}`}
        </ProductText>
      )}
      {description !== "" && <ProductText selectable>{description}</ProductText>}
      {tags.length > 0 && <ProductText tone="secondary">{tags.join("  ·  ")}</ProductText>}
      {userTypeGuess !== "" && (
        <View className="gap-1">
          <ProductText role="caption" tone="secondary">
            {t("hippocampus.userGuessTitle", { name })}
          </ProductText>
          <ProductText style={{ fontFamily: "Newsreader_500Medium_Italic", fontSize: 28, lineHeight: 36 }}>
            {userTypeGuess}
          </ProductText>
          <ProductText>{t(`hippocampus.types.${userTypeGuess}`, { defaultValue: "" })}</ProductText>
          {userTypeReason !== "" && <ProductText selectable>{userTypeReason}</ProductText>}
        </View>
      )}
      {!current && (
        <ProductText role="caption" tone="danger">
          {t("hippocampus.stale")}
        </ProductText>
      )}
      {answers.map((answer, index) => (
        <Answer key={answer.questionId} answer={answer} ordinal={index + 1} palette={palette} />
      ))}
    </View>
  );
}

type AnswerProps = { answer: AssessmentAnswer; ordinal: number; palette: HippocampusPalette };

function Answer({ answer, ordinal, palette }: AnswerProps) {
  const { t } = useTranslation();
  const rows = choiceRows(answer);
  return (
    <View className="gap-2">
      <ProductText style={{ fontFamily: "Newsreader_500Medium_Italic", fontSize: 18 }}>
        {String(ordinal).padStart(2, "0")}
      </ProductText>
      <ProductText role="label">{answer.question}</ProductText>
      {rows.length === 0 && <ProductText>{answer.choice}</ProductText>}
      {rows.map(({ key, level, text }) => {
        const isChosen = key === answer.choiceKey;
        return (
          <View
            key={key}
            className="flex-row items-center gap-2.5 rounded-2xl border px-3 py-2"
            style={{
              backgroundColor: isChosen ? palette.soft : undefined,
              borderColor: isChosen ? palette.warm : palette.line,
            }}
          >
            <ProductText role="caption" tone="muted">
              {key}
            </ProductText>
            <ProductText role="caption" className="flex-1">
              {level ? `${t(level)} · ${text}` : text}
            </ProductText>
            {isChosen && <PresentationIcon name="check" size={16} color={palette.warm} />}
          </View>
        );
      })}
      {answer.reason !== "" && (
        <View className="flex-row gap-2">
          <PresentationIcon name="message-circle" size={16} color={palette.muted} />
          <ProductText selectable role="caption" tone="secondary" className="flex-1">
            {answer.reason}
          </ProductText>
        </View>
      )}
    </View>
  );
}
