import type { ComponentProps } from "react";
import { t } from "@/core/i18n";
import { ProductTextField } from "./controls";
import { ProductText } from "./ProductText";

const LONGEST_NAME = 24;

/** Why the user can't take this name, or "". A longer name that they already have may stay. */
export function preferredNameProblem(name: string, known = ""): string {
  const typed = name.trim();
  if (!typed) return t("onboarding.preferredNameRequired");
  const fits = [...typed].length <= LONGEST_NAME || typed === known.trim();
  return fits ? "" : t("onboarding.preferredNameTooLong", { most: LONGEST_NAME });
}

type PreferredNameFieldProps = ComponentProps<typeof ProductTextField> & { value: string; known?: string };

/** What beings call the user, wherever it is asked. */
export function PreferredNameField({ value, known = "", ...field }: PreferredNameFieldProps) {
  return (
    <ProductTextField
      {...field}
      value={value}
      // A longer name that the user already has isn't cut, and can be typed again.
      maxLength={Math.max(LONGEST_NAME, value.length, known.length)}
      autoComplete="nickname"
      trailing={
        <ProductText role="caption" tone="muted">
          {`${[...value].length} / ${LONGEST_NAME}`}
        </ProductText>
      }
    />
  );
}
