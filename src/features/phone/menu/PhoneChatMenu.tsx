import {
  createContext,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
  type ReactElement,
  type ReactNode,
  type RefObject,
} from "react";
import { Pressable, StyleSheet, View, type HostInstance } from "react-native";
import { ChatAnchoredMenu, MenuBackdrop, MenuCard, MenuEntry } from "@/conversation/menus";
import { usePhoneChatPreferences } from "@/conversation/unread/preferences";
import { showFeedback } from "@/core/feedback/feedback";
import { useTranslation } from "@/core/i18n";
import { useScreenReader } from "@/core/shared/accessibilitySettings";
import { dismissKeyboard } from "@/platform/keyboard";
import { PresentationIcon, useScreenFocused } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { AppFeedbackLayer } from "@/ui/feedback";
import { Text } from "@/ui/kit";
import { KeyboardAwareModal } from "@/ui/sheets";

type MenuState = { open: boolean; onOpen(): void; anchor: RefObject<HostInstance | null> };

const MenuContext = createContext<MenuState>({ open: false, onOpen() {}, anchor: { current: null } });

/** The button that opens the surrounding `PhoneChatMenu`. */
function PhoneMenuTrigger() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { open, onOpen, anchor } = useContext(MenuContext);
  return (
    <Pressable
      ref={anchor}
      accessibilityRole="button"
      accessibilityLabel={t("phone.menu.open")}
      accessibilityState={{ expanded: open }}
      onPress={onOpen}
      style={({ pressed }) => [
        styles.trigger,
        (pressed || open) && { backgroundColor: colors.hover },
        pressed && styles.pressed,
      ]}
    >
      <PresentationIcon name="more-horizontal" size={20} color={colors.ink} />
    </Pressable>
  );
}

type PhoneChatMenuProps = {
  beingId?: string;
  /** Runs just before the menu opens. */
  beforeOpen?: () => void;
  onSearch: () => void;
  /** Draws the page, with the trigger in its header. */
  children: (trigger: ReactElement) => ReactNode;
};

const trigger = <PhoneMenuTrigger />;

/** The menu of a phone conversation: search it, pin it, mute it. */
export function PhoneChatMenu({ beingId = "", beforeOpen, onSearch, children }: PhoneChatMenuProps) {
  const { t } = useTranslation();
  const focused = useScreenFocused();
  const readsAloud = useScreenReader();
  const preferences = usePhoneChatPreferences();
  const anchor = useRef<HostInstance>(null);
  const container = useRef<HostInstance>(null);
  // Closes the menu when any of these changes.
  const subject = [focused, readsAloud, preferences.userId, beingId].join(" ");
  const [openFor, setOpenFor] = useState("");
  useEffect(() => () => setOpenFor(""), [subject]);
  const open = focused && openFor === subject;
  const close = () => setOpenFor("");

  const latest = useRef({ beforeOpen, subject, focused });
  useEffect(() => {
    latest.current = { beforeOpen, subject, focused };
  });
  const state = useMemo(() => {
    const onOpen = () => {
      if (!latest.current.focused) return;
      latest.current.beforeOpen?.();
      dismissKeyboard();
      setOpenFor(latest.current.subject);
    };
    return { open, onOpen, anchor };
  }, [open]);

  const menu = (
    <View ref={container} collapsable={false} style={styles.fill}>
      <MenuBackdrop label={t("common.close")} onPress={close} />
      <ChatAnchoredMenu anchor={anchor} container={container} width={208}>
        <MenuCard>
          <MenuEntry
            icon="search"
            label={t("phone.search.current")}
            onPress={() => {
              close();
              onSearch();
            }}
          />
          {beingId !== "" && <PreferenceEntries beingId={beingId} preferences={preferences} />}
        </MenuCard>
      </ChatAnchoredMenu>
    </View>
  );
  // With a screen reader the menu needs its own window: that keeps the reader away from everything behind it.
  const isOverlay = open && !readsAloud;
  return (
    <MenuContext value={state}>
      <View
        style={styles.fill}
        pointerEvents={isOverlay ? "none" : "auto"}
        aria-hidden={isOverlay}
        importantForAccessibility={isOverlay ? "no-hide-descendants" : "auto"}
      >
        {children(trigger)}
      </View>
      {isOverlay && (
        <View style={[StyleSheet.absoluteFill, styles.overlay]}>
          <AppFeedbackLayer>{menu}</AppFeedbackLayer>
        </View>
      )}
      <KeyboardAwareModal visible={open && readsAloud} transparent animationType="none" onRequestClose={close}>
        {menu}
      </KeyboardAwareModal>
    </MenuContext>
  );
}

type PreferenceEntriesProps = { beingId: string; preferences: ReturnType<typeof usePhoneChatPreferences> };

function PreferenceEntries({ beingId, preferences }: PreferenceEntriesProps) {
  const { t } = useTranslation();
  const { ready, error, byBeing, isPinFixed, update, retry } = preferences;
  const [saving, setSaving] = useState(false);
  // A ref, because a second tap can come before `saving` is drawn.
  const isSaving = useRef(false);
  const current = byBeing[beingId];

  async function toggle(flag: "pinned" | "muted") {
    if (isSaving.current || !ready) return;
    isSaving.current = true;
    setSaving(true);
    await update(beingId, { [flag]: !current?.[flag] }).catch(() =>
      showFeedback({ kind: "error", text: t("phone.menu.saveFailed") }),
    );
    isSaving.current = false;
    setSaving(false);
  }

  const entry = (flag: "pinned" | "muted", icon: string, label: string) => (
    <SwitchEntry
      icon={icon}
      label={label}
      value={ready && current?.[flag] === true}
      disabled={!ready || saving}
      onPress={() => void toggle(flag)}
    />
  );
  return (
    <>
      {!isPinFixed(beingId) && entry("pinned", "arrow-up", t("phone.menu.pin"))}
      {entry("muted", "bell-off", t("phone.menu.mute"))}
      {error && <MenuEntry label={t("phone.menu.loadFailed")} description={t("common.retry")} onPress={retry} />}
      {!error && !ready && <MenuEntry disabled label={t("common.loading")} onPress={() => {}} />}
    </>
  );
}

type SwitchEntryProps = { icon: string; label: string; value: boolean; disabled: boolean; onPress(): void };

function SwitchEntry({ icon, label, value, disabled, onPress }: SwitchEntryProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      role="switch"
      aria-label={label}
      aria-checked={value}
      disabled={disabled}
      onPress={onPress}
      className="min-h-11 flex-row items-center gap-3 rounded-xl px-3 py-1.5 active:bg-ostrel-hover"
    >
      <View className="w-5 items-center">
        <PresentationIcon name={icon} size={18} color={colors.secondary} />
      </View>
      <Text numberOfLines={1} className="flex-1 font-geist-medium text-[14px]/[20px] text-ostrel-ink">
        {label}
      </Text>
      <PresentationIcon
        name={value ? "check-circle" : "circle"}
        size={18}
        color={value ? colors.accent : colors.muted}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  overlay: { zIndex: 100 },
  trigger: { width: 44, height: 44, borderRadius: 22, alignItems: "center", justifyContent: "center" },
  pressed: { opacity: 0.7 },
});
