import { useEffect, useState } from "react";
import { ActivityIndicator, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { systemClock } from "@/platform/clock";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { BeingWelcomeArt } from "@/ui/brand/BeingWelcomeArt";
import { PrimaryButton, ProductText, ScrollArea } from "@/ui/kit";
import { isPersonaDocumentFileType } from "@/ui/pickers";
import { readImportLimit, useImportLimit } from "./importLimits";
import { personaReading, usePersonaImportStore } from "./importStores";
import { previewPersonaDraft } from "./personaDraft";
import { ReadFile } from "./ReadFile";
import { useFileImport } from "./useFileImport";

const personaAnalysingStageKeys = [
  { until: 4, key: "import.persona.analyzingRead" },
  { until: 12, key: "import.persona.analyzingUnderstand" },
  { until: Infinity, key: "import.persona.analyzingCompose" },
];

const personaAnalysingStageKeyAt = (seconds: number) =>
  personaAnalysingStageKeys.find(({ until }) => seconds < until)!.key;

type ImportPersonaContentProps = {
  source?: string;
  /** Passed by `BeingStartPage`, which disables its tabs while a document is being read. */
  onAnalyzingChange?: (analyzing: boolean) => void;
};

/** Hands a document about a character to the server, which makes a draft of them. */
export function ImportPersonaContent({ source = "", onAnalyzingChange }: ImportPersonaContentProps) {
  const { t } = useTranslation();
  const size = useImportLimit("persona");
  const entry = onAnalyzingChange ? "being-start" : "memory";
  const confirmPage = { pathname: "/beings/import/persona-confirm", params: { source, entry } } as const;
  const draft = usePersonaImportStore((state) => state.draft);

  const { isBusy, isReading, since, error, chooseFile } = useFileImport({
    reading: personaReading,
    readLimit: () => readImportLimit("persona"),
    accepts: isPersonaDocumentFileType,
    typeUnsupported: "import.persona.typeUnsupported",
    parseFailed: "import.persona.parseFailed",
    async read({ name, content }) {
      usePersonaImportStore.getState().setDraft(await previewPersonaDraft(name, content));
      return confirmPage;
    },
  });
  useEffect(() => onAnalyzingChange?.(isReading), [isReading, onAnalyzingChange]);

  if (isReading) return <Analyzing since={since} />;
  return (
    <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[520px] gap-4 self-center px-5 pb-10 pt-5">
      <View className="gap-1">
        <ProductText role="caption" tone="accent">
          {t("import.persona.eyebrow")}
        </ProductText>
        <ProductText
          role="heading"
          accessibilityRole="header"
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.65}
        >
          {t("import.persona.penHeading")}
        </ProductText>
        <ProductText tone="secondary">{t("import.persona.penIntro")}</ProductText>
      </View>
      {draft && <ReadFile name={draft.fileName} page={confirmPage} />}
      <View className="gap-1.5">
        <Hint icon="file-text" text={t("import.persona.dropHint", { size })} />
        <Hint icon="star" text={t("import.persona.analysisBillingHint")} />
      </View>
      <Steps />
      <View className="items-center gap-2 rounded-3xl border border-dashed border-ostrel-selection p-6">
        <BeingWelcomeArt kind="document" width={190} />
        <ProductText role="label" className="text-center">
          {t("import.persona.uploadHeadline")}
        </ProductText>
        <ProductText role="caption" tone="muted" className="text-center">
          {t("import.persona.uploadSubtitle")}
        </ProductText>
        <View className="mt-2 w-full">
          <PrimaryButton
            label={t("import.persona.selectFile")}
            icon="upload"
            disabled={isBusy}
            onPress={() => void chooseFile()}
          />
        </View>
      </View>
      {error ? (
        <ProductText tone="danger" accessibilityRole="alert">
          {error}
        </ProductText>
      ) : null}
    </ScrollArea>
  );
}

function Analyzing({ since }: { since: number }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const elapsed = () => Math.floor((systemClock.now() - since) / 1000);
  const [seconds, setSeconds] = useState(elapsed);
  useEffect(() => {
    const timer = systemClock.setInterval(() => setSeconds(Math.floor((systemClock.now() - since) / 1000)), 1000);
    return () => systemClock.clearInterval(timer);
  }, [since]);
  return (
    <View className="flex-1 items-center justify-center gap-3 px-8">
      <ActivityIndicator size="large" color={colors.accent} />
      <ProductText role="label" className="mt-3 text-center" accessibilityLiveRegion="polite">
        {t(personaAnalysingStageKeyAt(seconds))}
      </ProductText>
      <ProductText tone="secondary" className="text-center">
        {t("import.persona.analyzingHint")}
      </ProductText>
      <ProductText role="caption" tone="muted">
        {t("import.persona.analyzingElapsed", { seconds })}
      </ProductText>
    </View>
  );
}

function Hint({ icon, text }: { icon: string; text: string }) {
  const { colors } = useTheme();
  return (
    <View className="flex-row items-center gap-2">
      <PresentationIcon name={icon} size={14} color={colors.muted} />
      <ProductText role="caption" tone="muted" className="flex-1">
        {text}
      </ProductText>
    </View>
  );
}

const steps = ["import.persona.stepUpload", "import.persona.stepDraft", "import.persona.stepConfirm"];

function Steps() {
  const { t } = useTranslation();
  return (
    <View className="flex-row items-center gap-2">
      {steps.map((step, place) => (
        <View key={step} className="flex-1 flex-row items-center gap-2">
          <View
            className={`size-6 items-center justify-center rounded-full ${place === 0 ? "bg-ostrel-accent-solid" : "bg-ostrel-soft"}`}
          >
            <ProductText role="caption" tone={place === 0 ? "onAccent" : "muted"}>
              {String(place + 1)}
            </ProductText>
          </View>
          <ProductText role="caption" tone={place === 0 ? "accent" : "muted"}>
            {t(step)}
          </ProductText>
        </View>
      ))}
    </View>
  );
}
