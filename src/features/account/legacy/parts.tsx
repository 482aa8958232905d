import { Pressable, View } from "react-native";
import { BrandTitle } from "@/ui/brand/BrandTitle";
import { ChoiceMark, ProductHeader, ProductPage, ProductText, ScrollArea } from "@/ui/kit";
import { OnboardingButton } from "../firstRun/OnboardingButton";

export function LegacyBrandHeading({ title, description }: { title: string; description: string }) {
  return (
    <View className="gap-2 pb-2">
      <BrandTitle size={30} className="text-center">
        {title}
      </BrandTitle>
      <ProductText tone="secondary" className="text-center">
        {description}
      </ProductText>
    </View>
  );
}

type LegacyContinueButtonProps = { label: string; disabled?: boolean; onPress: () => void };

/**
 * Fades while disabled, because a required entry is missing. The first run's button is only disabled while it saves.
 */
function LegacyContinueButton({ disabled = false, ...button }: LegacyContinueButtonProps) {
  return (
    <View style={{ opacity: disabled ? 0.45 : 1 }}>
      <OnboardingButton {...button} disabled={disabled} />
    </View>
  );
}

type StepPageProps = {
  title: string;
  /** Number of this step, such as "1 / 3". */
  place: string;
  onBack?: () => void;
  button: LegacyContinueButtonProps;
  children: React.ReactNode;
};

export function StepPage({ title, place, onBack, button, children }: StepPageProps) {
  return (
    <ProductPage>
      <ProductHeader
        title={title}
        onBack={onBack}
        right={
          <ProductText role="caption" tone="muted">
            {place}
          </ProductText>
        }
      />
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[460px] gap-5 self-center px-5 pb-6 pt-4">
        {children}
      </ScrollArea>
      <View className="w-full max-w-[460px] self-center px-5 pb-6 pt-3">
        <LegacyContinueButton {...button} />
      </View>
    </ProductPage>
  );
}

type LegacyImportOptionProps = {
  selected: boolean;
  disabled: boolean;
  title: string;
  description: string;
  onPress: () => void;
};

export function LegacyImportOption({ selected, disabled, title, description, onPress }: LegacyImportOptionProps) {
  const look = selected ? "border-ostrel-accent-solid bg-ostrel-accent-soft" : "border-ostrel-border";
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityLabel={title}
      aria-checked={selected}
      disabled={disabled}
      onPress={onPress}
      className={`flex-row items-center gap-3 rounded-2xl border p-4 active:opacity-65 ${look}`}
    >
      <View className="flex-1 gap-0.5">
        <ProductText role="label">{title}</ProductText>
        <ProductText role="caption" tone="secondary">
          {description}
        </ProductText>
      </View>
      <ChoiceMark chosen={selected} />
    </Pressable>
  );
}
