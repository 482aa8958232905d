/*
 * Wraps a text field with a button that shows or hides the password. Whether it shows is local
 * state that starts as hidden, so each mounted field has its own.
 */
import { useState } from "react";
import { Pressable } from "react-native";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductTextField, type TextInputProps } from "@/ui/kit";

type PasswordFieldProps = TextInputProps & { label: string; showLabel: string; hideLabel: string };

/**
 * The spread sits between the defaults and the fixed props: callers can override `autoCapitalize`
 * and `autoCorrect`, but not `secureTextEntry` or `trailing`.
 */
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
