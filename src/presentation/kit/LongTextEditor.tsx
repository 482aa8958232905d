import { useState, type ReactNode } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { dismissKeyboard } from "@/platform/keyboard";
import { ChatTextInput, TextEditBottomSheet, useChatInputLayout } from "../input";
import { ProductField } from "./controls";

type LongTextEditorProps = {
  value: string;
  onChangeText: (text: string) => void;
  /** Names the sheet, and the field where no `label` stands above it. */
  title: string;
  label?: ReactNode;
  placeholder?: string;
  accessibilityLabel?: string;
  height: number;
};

/** A long text in a field that keeps its height; a tap opens it in a sheet with room to write. */
export function LongTextEditor(props: LongTextEditorProps) {
  const { value, onChangeText, title, label, placeholder, accessibilityLabel, height } = props;
  const { t } = useTranslation();
  const [opened, setOpened] = useState<{ value: string }>();
  const [isEditing, setEditing] = useState(false);
  const inputLayout = useChatInputLayout(value, { minInputHeight: height, maxInputHeight: height });
  return (
    <View style={{ gap: 8 }}>
      {label}
      <ProductField
        label={label ? undefined : title}
        control={({ style, ...control }) => (
          <ChatTextInput
            {...control}
            style={[{ outlineWidth: 0 }, style]}
            accessibilityLabel={accessibilityLabel}
            placeholder={placeholder}
            value={value}
            onChangeText={onChangeText}
            inputLayout={inputLayout}
            onFocus={() => {
              dismissKeyboard();
              setOpened({ value });
              setEditing(true);
            }}
          />
        )}
      />
      {opened && (
        <TextEditBottomSheet
          key={opened.value}
          visible={isEditing}
          value={opened.value}
          title={title}
          contentLabel={title}
          confirmLabel={t("message.confirm")}
          allowEmpty
          onClose={() => setEditing(false)}
          onConfirm={(text) => {
            onChangeText(text);
            setEditing(false);
          }}
        />
      )}
    </View>
  );
}
