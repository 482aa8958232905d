import { useState } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { TextEditBottomSheet } from "@/ui/input";
import { ProductSurface, ProductText, ProductTextField } from "@/ui/kit";

/** When the condition applies, the being follows the instruction. */
interface SkillTexts {
  name: string;
  condition: string;
  instruction: string;
}

export interface Skill extends SkillTexts {
  /** "" for one that isn't saved yet. */
  skillId: string;
}

export const newSkill: Skill = { skillId: "", name: "", condition: "", instruction: "" };
const texts = ["name", "condition", "instruction"] as const;
export const isSame = (one: SkillTexts, other: SkillTexts) => texts.every((field) => one[field] === other[field]);
export const isComplete = (skill: SkillTexts) => texts.every((field) => skill[field].trim() !== "");

type LongField = "condition" | "instruction";
type SkillFormProps = {
  skill: SkillTexts;
  isNew: boolean;
  disabled: boolean;
  onChange: (change: Partial<SkillTexts>) => void;
};

export function SkillForm({ skill, isNew, disabled, onChange }: SkillFormProps) {
  const { t } = useTranslation();
  // `opening` counts, so that the sheet starts each time with the current text.
  const [sheet, setSheet] = useState<{ opening: number; visible: boolean; field: LongField }>({
    opening: 0,
    visible: false,
    field: "condition",
  });
  const open = (field: LongField) => setSheet(({ opening }) => ({ opening: opening + 1, visible: true, field }));
  const close = () => setSheet((current) => ({ ...current, visible: false }));
  const title = t(`beingSkills.${sheet.field}`);
  return (
    <View className="gap-5" pointerEvents={disabled ? "none" : "auto"}>
      <ProductTextField
        label={t("beingSkills.name")}
        placeholder={t("beingSkills.namePlaceholder")}
        value={skill.name}
        editable={!disabled}
        onChangeText={(name) => onChange({ name })}
      />
      <LongText field="condition" text={skill.condition} lines={3} onPress={() => open("condition")} />
      <LongText field="instruction" text={skill.instruction} lines={5} onPress={() => open("instruction")} />
      {isNew && (
        <ProductText role="caption" tone="muted">
          {t("beingSkills.applyNote")}
        </ProductText>
      )}
      <TextEditBottomSheet
        key={sheet.opening}
        visible={sheet.visible}
        value={skill[sheet.field]}
        title={title}
        contentLabel={title}
        confirmLabel={t("common.done")}
        allowEmpty
        onClose={close}
        onConfirm={(text) => {
          onChange({ [sheet.field]: text });
          close();
        }}
      />
    </View>
  );
}

type LongTextProps = { field: LongField; text: string; lines: number; onPress: () => void };

function LongText({ field, text, lines, onPress }: LongTextProps) {
  const { t } = useTranslation();
  const label = t(`beingSkills.${field}`);
  const shown = text || t(`beingSkills.${field}Placeholder`);
  return (
    <View className="gap-2">
      <ProductText role="label">{label}</ProductText>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${label}，${shown}`}
        onPress={onPress}
        className="active:opacity-65"
      >
        <ProductSurface outlined className="min-h-[84px] p-3">
          <ProductText tone={text ? "ink" : "muted"} numberOfLines={lines}>
            {shown}
          </ProductText>
        </ProductSurface>
      </Pressable>
    </View>
  );
}
