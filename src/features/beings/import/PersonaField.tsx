import { useTranslation } from "@/core/i18n";
import { ProductTextField } from "@/ui/kit";

type PersonaFieldProps = {
  label: string;
  required?: boolean;
  value: string;
  onChangeText: (text: string) => void;
  editable: boolean;
  multiline?: boolean;
};

export function PersonaField({ label, required = false, multiline = false, ...input }: PersonaFieldProps) {
  const { t } = useTranslation();
  return (
    <ProductTextField
      label={`${label} · ${t(required ? "common.required" : "common.optional")}`}
      multiline={multiline}
      style={multiline ? { height: 220, textAlignVertical: "top" } : undefined}
      {...input}
    />
  );
}
