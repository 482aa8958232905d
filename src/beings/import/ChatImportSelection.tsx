import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { ChatImportConversation } from "@/core/rpc/gen/companion/v1/companion_pb";
import { localDay } from "@/core/shared/zonedDates";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductOption, ProductText } from "@/ui/kit";

type Indexes = ReadonlySet<number>;

type ChatImportSelectionProps = {
  conversations: readonly ChatImportConversation[];
  /** By `index`. */
  selected: Indexes;
  onChange: (change: Indexes | ((selected: Indexes) => Indexes)) => void;
  disabled?: boolean;
};

/** Which conversations to bring along. */
export function ChatImportSelection({ conversations, selected, onChange, disabled }: ChatImportSelectionProps) {
  const { t } = useTranslation();
  const hasAll = conversations.length > 0 && selected.size === conversations.length;
  const counts = t("import.selectedCount", { selected: selected.size, total: conversations.length });
  return (
    <View className="gap-2.5">
      <View className="gap-0.5">
        <ProductText role="label">{t("import.importedChats")}</ProductText>
        <ProductText role="caption" tone="muted">
          {t("import.appendHint")}
        </ProductText>
      </View>
      <Choice
        label={t("import.selectAll")}
        captions={[counts]}
        checked={hasAll}
        disabled={disabled}
        onPress={() => onChange(new Set(hasAll ? [] : conversations.map(({ index }) => index)))}
      />
      {conversations.map((conversation) => {
        const { index, title, lastMessageAt, messageCount, legacyChatId } = conversation;
        const isChosen = selected.has(index);
        const date = lastMessageAt > 0n ? localDay(lastMessageAt) : "";
        return (
          <Choice
            key={index}
            label={title}
            captions={[
              date || t("import.unknownTime"),
              ...(legacyChatId ? [] : [t("import.messageCount", { count: messageCount })]),
            ]}
            checked={isChosen}
            disabled={disabled}
            onPress={() =>
              onChange((before) => {
                const next = new Set(before);
                if (isChosen) next.delete(index);
                else next.add(index);
                return next;
              })
            }
          />
        );
      })}
    </View>
  );
}

type ChoiceProps = { label: string; captions: string[]; checked: boolean; disabled?: boolean; onPress: () => void };

function Choice({ label, captions, checked, disabled, onPress }: ChoiceProps) {
  const { colors } = useTheme();
  return (
    <ProductOption
      variant="card"
      multiple
      label={label}
      selected={checked}
      action={{ accessibilityLabel: label, disabled, onPress }}
    >
      <View className="flex-row items-center gap-3">
        <PresentationIcon
          name={checked ? "check-square" : "square"}
          size={20}
          color={checked ? colors.accent : colors.muted}
        />
        <View className="flex-1">
          <ProductText role="label" numberOfLines={2}>
            {label}
          </ProductText>
          <ProductText role="caption" tone="secondary">
            {captions.join(" · ")}
          </ProductText>
        </View>
      </View>
    </ProductOption>
  );
}
