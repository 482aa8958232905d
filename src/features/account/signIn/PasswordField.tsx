import { useState } from "react";
import { Pressable } from "react-native";
import { ProductTextField, type TextInputProps } from "@/presentation/kit";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

type PasswordFieldProps = TextInputProps & { label: string; showLabel: string; hideLabel: string };

export function PasswordField({ showLabel, hideLabel, ...field }: PasswordFieldProps) {
  const { colors } = useTheme();
  const [shown, setShown] = useState(false);
  return (
    <ProductTextField
      autoCapitalize="none"
      autoCorrect={false}
      {...field}
      secureTextEntry={!shown}
      trailing={
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={shown ? hideLabel : showLabel}
          disabled={field.editable === false}
          hitSlop={12}
          onPress={() => setShown(!shown)}
          className="active:opacity-65"
        >
          <PresentationIcon name={shown ? "eye" : "eye-off"} size={19} color={colors.muted} />
        </Pressable>
      }
    />
  );
}
