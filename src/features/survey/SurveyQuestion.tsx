import { Fragment } from "react";
import { Pressable, View } from "react-native";
import { translatorFor } from "@/core/i18n";
import type { ProductSurveyQuestion } from "@/core/rpc/gen/companion/v1/companion_pb";
import { ProductText } from "@/ui/kit";

const t = translatorFor("zh-CN");

type SurveyQuestionProps = {
  question: ProductSurveyQuestion;
  choices: string[];
  disabled: boolean;
  onPress: (option: string) => void;
};

export function SurveyQuestion({ question, choices, disabled, onPress }: SurveyQuestionProps) {
  const { title, hint, maxChoices, optional, options } = question;
  const rule = maxChoices === 1 ? "single" : maxChoices > 1 ? "multiple" : "unlimited";
  const need = t(optional ? "common.optional" : "productSurvey.requiredLabel");
  return (
    <View className="gap-2.5" style={{ opacity: disabled ? 0.6 : 1 }} pointerEvents={disabled ? "none" : "auto"}>
      <ProductText role="label" style={{ fontSize: 16, lineHeight: 24 }}>
        {title?.zh ?? ""}
      </ProductText>
      <ProductText role="caption" tone="secondary">
        {`${t(`productSurvey.${rule}`, { count: maxChoices })} · ${need}`}
      </ProductText>
      {hint?.zh ? (
        <ProductText role="caption" tone="secondary">
          {hint.zh}
        </ProductText>
      ) : null}
      {options.map(({ id, label, group }, index) => {
        const isChosen = choices.includes(id);
        return (
          <Fragment key={id}>
            {group !== "" && group !== options[index - 1]?.group && (
              <ProductText role="label" tone="secondary" style={{ fontSize: 13, lineHeight: 20 }}>
                {group}
              </ProductText>
            )}
            <Pressable
              accessibilityRole={maxChoices === 1 ? "radio" : "checkbox"}
              accessibilityLabel={label?.zh ?? ""}
              aria-checked={isChosen}
              onPress={() => onPress(id)}
              className={`min-h-[46px] justify-center rounded-xl border p-[13px] active:opacity-65 ${
                isChosen
                  ? "border-ostrel-accent bg-ostrel-accent-soft"
                  : "border-ostrel-border bg-ostrel-surface-raised"
              }`}
            >
              <ProductText style={{ fontSize: 14, lineHeight: 20 }}>
                {isChosen ? `✓  ${label?.zh}` : label?.zh}
              </ProductText>
            </Pressable>
          </Fragment>
        );
      })}
    </View>
  );
}
