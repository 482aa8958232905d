import { View } from "react-native";
import { ProductSwitch, ProductText } from "@/presentation/kit";

type SwitchRowProps = {
  label: string;
  hint?: string;
  value: boolean;
  disabled: boolean;
  onChange: (value: boolean) => void;
};

export const SwitchRow = ({ label, hint, value, disabled, onChange }: SwitchRowProps) => (
  <View className="min-h-12 flex-row items-center gap-3">
    <View className="flex-1 gap-0.5">
      <ProductText role="label">{label}</ProductText>
      {hint && (
        <ProductText role="caption" tone="secondary">
          {hint}
        </ProductText>
      )}
    </View>
    <ProductSwitch accessibilityLabel={label} value={value} disabled={disabled} onValueChange={onChange} />
  </View>
);
