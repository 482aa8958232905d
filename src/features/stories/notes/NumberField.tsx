import { ProductTextField } from "@/ui/kit";

type NumberFieldProps = {
  label: string;
  hint?: string;
  value: string;
  disabled: boolean;
  onChange: (value: string) => void;
};

export const NumberField = ({ label, hint, value, disabled, onChange }: NumberFieldProps) => (
  <ProductTextField
    label={label}
    hint={hint}
    value={value}
    editable={!disabled}
    keyboardType="number-pad"
    onChangeText={onChange}
  />
);
