/*
 * Lays out a letter between a header and a button that leads on: logo, heading, accent rule,
 * paragraphs and signature. The words all come in through the props, and the one thing that goes
 * out is the call of onContinue. The button stands below the scroll view, so it stays in reach
 * however long the letter is, while a short letter is centred in the height that is left.
 */
import { ScrollView, View } from "react-native";
import { ProductHeader, ProductPage, ProductText, Text } from "@/presentation/kit";
import { OstrelLogo } from "@/presentation/theme";
import { brandNameFonts, useBrandFonts } from "../brandFonts";
import { OnboardingButton } from "./OnboardingButton";

type OnboardingLetterPageProps = {
  headerTitle: string;
  heading: string;
  /**
   * Each text also serves as its React key, so two equal paragraphs in one letter would clash.
   */
  paragraphs: string[];
  signature: string;
  continueLabel: string;
  onContinue: () => void;
};

export function OnboardingLetterPage(props: OnboardingLetterPageProps) {
  const { headerTitle, heading, paragraphs, signature, continueLabel, onContinue } = props;
  // Only the heading takes its font from this hook; the signature uses brandNameFonts.italic
  // directly.
  const { serif } = useBrandFonts();
  return (
    <ProductPage>
      <ProductHeader title={headerTitle} />
      <ScrollView
        className="flex-1"
        bounces={false}
        overScrollMode="never"
        showsVerticalScrollIndicator={false}
        contentContainerClassName="grow justify-center px-8 py-6"
      >
        <View className="w-full max-w-[420px] self-center">
          <OstrelLogo size={44} emphasized />
          <Text
            accessibilityRole="header"
            className="mt-7 text-[32px]/[42px] text-ostrel-ink"
            style={{ fontFamily: serif }}
          >
            {heading}
          </Text>
          <View className="mb-7 mt-5 h-0.5 w-9 rounded-full bg-ostrel-accent-solid" />
          <View className="gap-4">
            {paragraphs.map((paragraph) => (
              <ProductText key={paragraph} tone="secondary" style={{ fontSize: 16, lineHeight: 28 }}>
                {paragraph}
              </ProductText>
            ))}
          </View>
          <Text
            className="mt-8 text-right text-[22px]/[30px] text-ostrel-ink"
            style={{ fontFamily: brandNameFonts.italic }}
          >
            {signature}
          </Text>
        </View>
      </ScrollView>
      <View className="w-full max-w-[460px] self-center px-5 pb-6 pt-3">
        <OnboardingButton label={continueLabel} onPress={onContinue} />
      </View>
    </ProductPage>
  );
}
