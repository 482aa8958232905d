/*
 * Combines a phone number field with a button for the calling code and a list of regions that
 * drops down below it. The number, the calling code and the open state all belong to the caller;
 * this code reports changes through callbacks. The list is mounted just while `open` is true, so
 * its back button hook runs for that time alone.
 */
import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon, shadowStyle } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText, ProductTextField } from "@/ui/kit";
import { useBackButton } from "@/ui/page/useBackButton";
import { phoneRegionOptions } from "./accountRules";

type PhoneRegionInputProps = {
  /**
   * The accessibility label doesn't use this: it is the phone number text whatever the label says.
   */
  label: string;
  phone: string;
  onPhoneChange: (text: string) => void;
  callingCode: string;
  onCallingCodeChange: (callingCode: string) => void;
  /**
   * Held by the caller, so the list can also be closed from outside, for example when the form
   * switches to another kind of account.
   */
  open: boolean;
  onOpenChange: (open: boolean) => void;
  loading: boolean;
  /** Stands at the end of the field. */
  right?: ReactNode;
};

export function PhoneRegionInput(props: PhoneRegionInputProps) {
  const { label, phone, onPhoneChange, callingCode, onCallingCodeChange, open, onOpenChange, loading, right } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  // A calling code that isn't in the options falls back to the first one: "+44" would show as
  // "+86". That changes what is displayed and marked in the list, not the caller's value.
  const region = phoneRegionOptions.find((option) => option.callingCode === callingCode) ?? phoneRegionOptions[0];
  return (
    // The list lies over what follows the field.
    <View style={{ zIndex: open ? 1 : 0 }}>
      <ProductTextField
        label={label}
        accessibilityLabel={t("auth.phoneNumber")}
        placeholder={t("auth.phonePlaceholder")}
        value={phone}
        onChangeText={onPhoneChange}
        editable={!loading}
        keyboardType="phone-pad"
        // The calling code stands beside the field.
        autoComplete="tel-national"
        autoCapitalize="none"
        autoCorrect={false}
        leading={
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={region.callingCode}
            aria-expanded={open}
            disabled={loading}
            hitSlop={12}
            onPress={() => onOpenChange(!open)}
            className="mr-1 flex-row items-center gap-1 border-r border-ostrel-border pr-2.5 active:opacity-65"
          >
            <ProductText>{region.callingCode}</ProductText>
            <PresentationIcon name={open ? "chevron-up" : "chevron-down"} size={16} color={colors.muted} />
          </Pressable>
        }
        trailing={right}
      />
      {open && (
        <RegionList
          selected={region.callingCode}
          onClose={() => onOpenChange(false)}
          onSelect={(code) => {
            // The list doesn't close itself after a choice, so the second call is needed. Picking
            // the region already in use closes it as well.
            onCallingCodeChange(code);
            onOpenChange(false);
          }}
        />
      )}
    </View>
  );
}

type RegionListProps = { selected: string; onClose: () => void; onSelect: (callingCode: string) => void };

/**
 * Absolutely positioned under the field, so it takes no room in the layout. It relies on the
 * parent's raised `zIndex` to lie above the fields that follow.
 */
function RegionList({ selected, onClose, onSelect }: RegionListProps) {
  const { t } = useTranslation();
  const { colors, resolvedTheme } = useTheme();
  useBackButton(onClose);
  return (
    <View
      className="absolute inset-x-0 top-full mt-1.5 rounded-2xl border border-ostrel-border bg-ostrel-surface-raised py-1.5"
      style={{ boxShadow: shadowStyle({ colors, colorScheme: resolvedTheme }, "float") }}
    >
      {phoneRegionOptions.map(({ labelKey, callingCode }) => {
        // The calling code serves as both identity and React key. Two options with the same code
        // would both be marked as selected and would share a key, so codes must stay unique in
        // `phoneRegionOptions`.
        const current = callingCode === selected;
        const tone = current ? "accent" : "secondary";
        return (
          <Pressable
            key={callingCode}
            accessibilityRole="button"
            accessibilityLabel={`${t(labelKey)} ${callingCode}`}
            accessibilityState={{ selected: current }}
            onPress={() => onSelect(callingCode)}
            className="min-h-12 flex-row items-center justify-between gap-3 px-4 active:bg-ostrel-hover"
          >
            <ProductText role={current ? "label" : "body"} tone={tone} className="shrink">
              {t(labelKey)}
            </ProductText>
            <ProductText role={current ? "label" : "body"} tone={tone}>
              {callingCode}
            </ProductText>
          </Pressable>
        );
      })}
    </View>
  );
}
