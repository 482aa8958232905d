import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { useBeingCreation } from "@/session/newBeing";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { AppFeedback } from "@/ui/feedback";
import {
  PrimaryButton,
  ProductHeader,
  ProductPage,
  ProductSurface,
  ProductText,
  ProductTextField,
  ScrollArea,
  Text,
  useGoBack,
} from "@/ui/kit";
import { OfficialBeingPortrait } from "./OfficialBeingPortrait";
import { composeInstruction, officialBeingData, officialBeingOf } from "./officialBeings";
import { picturesFrom } from "./officialImages";
import { Tags } from "./Tags";

const sections = [
  ["personality", "smile"],
  ["identity", "user"],
  ["relationship", "heart"],
] as const;

/** One character in full. A tap makes them one of the user's beings. */
export function OfficialBeingDetailPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { slug, source } = useLocalSearchParams<{ slug?: string; source?: string }>();
  const id = officialBeingOf(slug);
  const entry = officialBeingData[id];
  const goBack = useGoBack({ pathname: "/beings/start", params: { source } });
  const creation = useBeingCreation(source);
  const [supplement, setSupplement] = useState("");
  const [isPreparing, setPreparing] = useState(false);
  const [problem, setProblem] = useState("");
  const isBusy = isPreparing || creation.isCreating;

  async function start(): Promise<void> {
    if (isBusy) return;
    setPreparing(true);
    setProblem("");
    try {
      await creation.create({
        ...(await picturesFrom(entry.avatarModule)),
        chatBackground: (await picturesFrom(entry.place)).chatBackground,
        name: t(entry.name),
        description: t(entry.description),
        customInstruction: composeInstruction(id, supplement, t),
        officialCharacterId: id,
      });
    } catch (failure) {
      setProblem(companionRPCErrorMessage(failure, "errors.operations.createBeingFailed"));
    } finally {
      setPreparing(false);
    }
  }

  return (
    <ProductPage>
      <ProductHeader title={t("being.start.tabs.official")} onBack={isBusy ? undefined : goBack} />
      <ScrollArea
        className="flex-1"
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="w-full max-w-[520px] gap-5 self-center px-5 pb-8 pt-2"
      >
        <View className="overflow-hidden rounded-3xl">
          <OfficialBeingPortrait id={id} ratio={1.45} />
        </View>
        <View className="gap-2">
          <ProductText role="heading" accessibilityRole="header">
            {t(entry.name)}
          </ProductText>
          <Tags tags={t(entry.tags)} />
        </View>
        <View className="flex-row gap-2">
          <Text aria-hidden className="font-newsreader text-[44px]/[48px] text-ostrel-accent">
            “
          </Text>
          <ProductText className="flex-1 pt-2" style={{ fontSize: 17, lineHeight: 28 }}>
            {t(entry.description)}
          </ProductText>
        </View>
        {sections.map(([section, icon]) => (
          <ProductSurface key={section} className="gap-2 rounded-2xl p-4">
            <View className="flex-row items-center gap-2">
              <PresentationIcon name={icon} size={16} color={colors.accent} />
              <ProductText role="label" accessibilityRole="header">
                {t(`being.start.detail.${section}`)}
              </ProductText>
            </View>
            <ProductText tone="secondary">{t(entry[section])}</ProductText>
          </ProductSurface>
        ))}
        <ProductTextField
          label={`${t("being.start.detail.supplement")} · ${t("onboarding.optionalHint")}`}
          placeholder={t("being.start.detail.supplementPlaceholder")}
          value={supplement}
          onChangeText={setSupplement}
          editable={!isBusy}
          multiline
          style={{ minHeight: 96, textAlignVertical: "top" }}
        />
      </ScrollArea>
      <View className="w-full max-w-[520px] self-center px-5 pb-6 pt-3">
        <PrimaryButton
          label={t(isBusy ? "common.saving" : "being.start.detail.start")}
          icon="arrow-right"
          busy={isBusy}
          disabled={isBusy}
          onPress={() => void start()}
        />
      </View>
      <AppFeedback message={problem} onDismiss={() => setProblem("")} />
    </ProductPage>
  );
}
