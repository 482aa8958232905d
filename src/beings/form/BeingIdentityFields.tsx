import { useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { TextEditBottomSheet } from "@/ui/input";
import { ProductListGroup, ProductSurface, ProductText } from "@/ui/kit";
import { NameSheet } from "./NameSheet";

type BeingIdentityFieldsProps = {
  name: string;
  description: string;
  instruction: string;
  onNameChange: (name: string) => void;
  onDescriptionChange: (description: string) => void;
  onInstructionChange: (instruction: string) => void;
  disabled?: boolean;
  /** The product's assistant has no description, and a prompt in place of an instruction. */
  assistant?: boolean;
  /** Rows of one group instead of boxes that stand apart. */
  grouped?: boolean;
};

type Field = {
  key: "name" | "description" | "instruction";
  icon: string;
  label: string;
  /** What to write here, while it is empty. */
  prompt: string;
  required?: boolean;
  hint?: string;
  value: string;
  onChange: (value: string) => void;
};

/** A being's name, description and instruction. Each opens in a sheet of its own with room to write. */
export function BeingIdentityFields(props: BeingIdentityFieldsProps) {
  const { disabled = false, assistant = false, grouped = false } = props;
  const { t } = useTranslation();
  const fields: Field[] = [
    {
      key: "name",
      icon: "user",
      label: t("being.name"),
      prompt: t("being.nameHint"),
      required: true,
      value: props.name,
      onChange: props.onNameChange,
    },
    {
      key: "description",
      icon: "align-left",
      label: t("being.description"),
      prompt: t("being.descriptionHint"),
      value: props.description,
      onChange: props.onDescriptionChange,
    },
    {
      key: "instruction",
      icon: "sliders",
      label: t(assistant ? "being.assistantPrompt" : "being.customInstruction"),
      prompt: t("being.instructionHint"),
      hint: assistant ? t("being.assistantPromptHint") : undefined,
      value: props.instruction,
      onChange: props.onInstructionChange,
    },
  ];
  // Each opening starts from the value of that moment.
  const [editor, setEditor] = useState({ opening: 0, place: 0, isOpen: false });
  const { label, value, onChange } = fields[editor.place]!;
  const close = () => setEditor((current) => ({ ...current, isOpen: false }));
  const sheet = {
    value,
    title: label,
    onClose: close,
    onConfirm(text: string) {
      if (text !== value) onChange(text);
      close();
    },
  };
  const shown = fields.map((field, place) => ({
    ...field,
    disabled,
    onPress: () => setEditor(({ opening }) => ({ opening: opening + 1, place, isOpen: true })),
  }));
  const visible = shown.filter(({ key }) => !assistant || key !== "description");
  return (
    <>
      {grouped ? (
        <ProductListGroup
          className="px-4"
          items={visible.map(({ key, ...field }) => ({ key, content: <FieldRow {...field} /> }))}
        />
      ) : (
        <View className="gap-4">
          {visible.map(({ key, ...field }) => (
            <FieldBox key={key} {...field} />
          ))}
        </View>
      )}
      <NameSheet
        key={`name ${editor.opening}`}
        {...sheet}
        visible={editor.isOpen && editor.place === 0}
        placeholder={t("being.nameHint")}
      />
      <TextEditBottomSheet
        key={`text ${editor.opening}`}
        {...sheet}
        visible={editor.isOpen && editor.place > 0}
        contentLabel={label}
        confirmLabel={t("common.done")}
        allowEmpty
        disabled={disabled}
      />
    </>
  );
}

type ShownField = Omit<Field, "key" | "onChange"> & { disabled: boolean; onPress: () => void };

function FieldRow(field: ShownField) {
  const { icon, label, prompt, hint, value, disabled, onPress } = field;
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label}: ${value || prompt}`}
      disabled={disabled}
      onPress={onPress}
      className="min-h-[84px] flex-row items-center gap-3 py-3 active:opacity-65"
    >
      <View className="size-9 items-center justify-center rounded-xl bg-ostrel-accent-soft">
        <PresentationIcon name={icon} size={18} color={colors.accent} />
      </View>
      <View className="flex-1 gap-1">
        <View className="flex-row items-center gap-2">
          <ProductText role="label">{label}</ProductText>
          <ProductText role="caption" tone="muted">
            {t(field.required ? "common.required" : "common.optional")}
          </ProductText>
        </View>
        <ProductText role="caption" tone={value ? "secondary" : "muted"} numberOfLines={2}>
          {value || prompt}
        </ProductText>
        {hint && (
          <ProductText role="caption" tone="muted">
            {hint}
          </ProductText>
        )}
      </View>
      <PresentationIcon name="chevron-right" size={18} color={colors.muted} />
    </Pressable>
  );
}

function FieldBox(field: ShownField) {
  const { icon, label, hint, value, disabled, onPress } = field;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const need = t(field.required ? "common.required" : "common.optional");
  return (
    <View className="gap-2">
      <ProductText role="label">{`${label} · ${need}`}</ProductText>
      {hint && (
        <ProductText role="caption" tone="muted">
          {hint}
        </ProductText>
      )}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${label}: ${value || need}`}
        disabled={disabled}
        onPress={onPress}
        className="active:opacity-65"
      >
        <ProductSurface outlined className="min-h-[52px] flex-row items-center gap-3 rounded-[14px] p-3">
          <ProductText tone={value ? "ink" : "muted"} numberOfLines={icon === "sliders" ? 3 : 2} className="flex-1">
            {value || need}
          </ProductText>
          <PresentationIcon name="chevron-right" size={18} color={colors.muted} />
        </ProductSurface>
      </Pressable>
    </View>
  );
}
