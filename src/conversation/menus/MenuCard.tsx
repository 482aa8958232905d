import type { ReactNode } from "react";
import { ActivityIndicator, Pressable, View } from "react-native";
import { PresentationIcon, shadowStyle, usePresentationEnvironment } from "@/slots/seam";
import { Text } from "@/ui/kit";

/** The card of a menu whose entries run actions. For choosing a value there is the "Menu" slot. */
export function MenuCard({ children }: { children?: ReactNode }) {
  const ui = usePresentationEnvironment();
  return (
    <View
      role="menu"
      className="gap-0.5 rounded-[18px] border border-ostrel-border bg-ostrel-surface-raised p-1.5"
      style={{ boxShadow: shadowStyle(ui, "float") }}
    >
      {children}
    </View>
  );
}

type MenuEntryProps = {
  label: string;
  description?: string;
  icon?: string;
  /** Stands in place of the icon. */
  leading?: ReactNode;
  selected?: boolean;
  /** True while the entry's action is running. */
  busy?: boolean;
  disabled?: boolean;
  onPress: () => void;
};

export function MenuEntry(props: MenuEntryProps) {
  const { label, description, icon, leading, selected, busy, disabled, onPress } = props;
  const { colors } = usePresentationEnvironment();
  return (
    <Pressable
      role="menuitem"
      aria-label={label}
      aria-busy={busy}
      aria-selected={selected}
      disabled={disabled || busy}
      onPress={onPress}
      className="min-h-11 flex-row items-center gap-3 rounded-xl px-3 py-1.5 active:bg-ostrel-hover"
      style={[selected && { backgroundColor: colors.soft }, disabled && { opacity: 0.5 }]}
    >
      {leading}
      {icon && (
        <View className="w-5 items-center">
          {busy ? (
            <ActivityIndicator size="small" color={colors.accent} />
          ) : (
            <PresentationIcon name={icon} size={18} color={colors.secondary} />
          )}
        </View>
      )}
      <View className="flex-1">
        <Text numberOfLines={1} className="font-geist-medium text-[14px]/[20px] text-ostrel-ink">
          {label}
        </Text>
        {description && (
          <Text numberOfLines={1} className="font-geist text-[12px]/[17px] text-ostrel-secondary">
            {description}
          </Text>
        )}
      </View>
      {selected && <PresentationIcon name="check" size={16} color={colors.accent} />}
    </Pressable>
  );
}
