import { View } from "react-native";
import { OstrelLogo } from "@/slots/theme";
import { brandNameFonts } from "@/ui/brand/brandFonts";
import { BrandTitle } from "@/ui/brand/BrandTitle";
import { ProductHeader, ProductPage, ProductText, ScrollArea, Text } from "@/ui/kit";
import { OnboardingButton } from "./OnboardingButton";

type OnboardingLetterPageProps = {
  headerTitle: string;
  heading: string;
  paragraphs: string[];
  signature: string;
  continueLabel: string;
  onContinue: () => void;
};

export function OnboardingLetterPage(props: OnboardingLetterPageProps) {
  const { headerTitle, heading, paragraphs, signature, continueLabel, onContinue } = props;
  return (
    <ProductPage>
      <ProductHeader title={headerTitle} />
      <ScrollArea className="flex-1" contentContainerClassName="grow justify-center px-8 py-6">
        <View className="w-full max-w-[420px] self-center">
          <OstrelLogo size={44} emphasized />
          <BrandTitle size={32} className="mt-7">
            {heading}
          </BrandTitle>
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
      </ScrollArea>
      <View className="w-full max-w-[460px] self-center px-5 pb-6 pt-3">
        <OnboardingButton label={continueLabel} onPress={onContinue} />
      </View>
    </ProductPage>
  );
}
