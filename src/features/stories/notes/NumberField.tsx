import { ProductTextField } from "@/ui/kit";

/** A whole number as people type it: digits and nothing else. */
export const isWholeNumber = (text: string, from: number, to: number) =>
  /^\d+$/.test(text) && Number(text) >= from && Number(text) <= to;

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
