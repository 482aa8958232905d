import { View } from "react-native";
import { ProductSwitch } from "./controls";
import { ProductText } from "./ProductText";

type SwitchRowProps = {
  label: string;
  hint?: string;
  /** Read aloud in place of the label. */
  switchLabel?: string;
  value: boolean;
  disabled?: boolean;
  onValueChange: (value: boolean) => void;
};

/** A switch beside what it is for. */
export const SwitchRow = ({ label, hint, switchLabel = label, ...state }: SwitchRowProps) => (
  <View className="min-h-12 flex-row items-center gap-3">
    <View className="flex-1 gap-0.5">
      <ProductText role="label">{label}</ProductText>
      {hint && (
        <ProductText role="caption" tone="secondary">
          {hint}
        </ProductText>
      )}
    </View>
    <ProductSwitch accessibilityLabel={switchLabel} {...state} />
  </View>
);
