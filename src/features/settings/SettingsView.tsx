/*
 * Lays out the settings as titled groups of rows in a scrolling frame, with the account at the top
 * and the logout button at the end. Values come in through props, and taps and switch changes go
 * back out through callbacks, so nothing is saved or navigated here. Rows that lead somewhere
 * report a target and leave the parent to decide what opens. Minor mode takes some rows away
 * through their `visible` flag.
 */
import type { ComponentProps, ReactNode } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import {
  SettingRow,
  ProductButton,
  ProductListGroup,
  ProductRow,
  ProductSurface,
  ProductSwitch,
  ProductText,
} from "@/ui/kit";
import { SettingsFrame } from "./SettingsFrame";

/**
 * What a switch shows and reports. The view keeps no copy of `value`, so a change becomes visible
 * when the parent passes a new one. `onValueChange` receives the wanted state, not a request to
 * flip the current one.
 */
type SwitchBinding = { value: boolean; disabled: boolean; onValueChange: (next: boolean) => void };
/**
 * One name for each row that opens something. A new name needs a row here and, in SettingsPage,
 * either an address or a sheet. Without these a tap would have no visible effect.
 */
export type SettingsTarget = "language" | "account-security" | "minor-mode" | "privacy" | "feedback" | "about";

/**
 * The view depends on these props for everything except its translated texts.
 */
type SettingsViewProps = {
  /**
   * Drawn as given. Whether it can be pressed is up to the parent.
   */
  account: ReactNode;
  /**
   * Hides the switches for proactive messages, history editing and phone time, and selects the
   * status text of the minor mode row. Language and recall stay visible.
   */
  minorModeEnabled: boolean;
  /**
   * Already translated, unlike the row titles, which are translated here.
   */
  languageLabel: string;
  /**
   * The one switch whose description comes from the parent.
   */
  proactive: { control: SwitchBinding; description: string };
  recall: SwitchBinding;
  history: { control: SwitchBinding };
  phoneTime: SwitchBinding;
  onOpen: (target: SettingsTarget) => void;
  onBack: () => void;
  /**
   * Called directly by the button. The view asks for no confirmation before it.
   */
  onLogout: () => void;
};

/** Draws the settings from what it is given, so that previews can show them without an account. */
export function SettingsView(props: SettingsViewProps) {
  const { minorModeEnabled, proactive, recall, history, phoneTime, onOpen, onLogout } = props;
  const { t } = useTranslation();
  // Returns a handler, so that `opens("language")` can stand directly in `onPress`. Calling
  // `onOpen` there instead would open the target during rendering.
  const opens = (target: SettingsTarget) => () => onOpen(target);
  return (
    <SettingsFrame title={t("settings.title")} onBack={props.onBack}>
      <ProductSurface className="px-4 py-1">{props.account}</ProductSurface>
      <Section
        title={t("settings.chatInteraction")}
        items={[
          {
            key: "language",
            content: (
              <SettingRow
                icon="globe"
                title={t("settings.language")}
                value={props.languageLabel}
                onPress={opens("language")}
              />
            ),
          },
          {
            key: "proactive",
            visible: !minorModeEnabled,
            content: (
              <SettingSwitch
                icon="message-square"
                title={t("settings.proactiveMessages")}
                description={proactive.description}
                control={proactive.control}
              />
            ),
          },
          {
            key: "recall",
            content: (
              <SettingSwitch
                icon="book-open"
                title={t("settings.showRecallCount")}
                description={t("settings.showRecallCountDescription")}
                control={recall}
              />
            ),
          },
          {
            key: "history-editing",
            visible: !minorModeEnabled,
            content: (
              <SettingSwitch
                icon="file-text"
                title={t("settings.historicalMessageEditing")}
                description={t("settings.historicalMessageEditingDescription")}
                control={history.control}
                switchLabel={t("settings.historicalMessageEditingAccessibility")}
                action={{
                  accessibilityRole: "button",
                  accessibilityLabel: t("settings.historicalMessageEditing"),
                  disabled: history.control.disabled,
                  // Makes the whole row act like its switch by asking for the opposite of the
                  // current value. If the value is false, a press sends true, which SettingsPage
                  // answers with its dialog. The row uses the same `disabled` flag as the switch,
                  // so neither can act during a save.
                  onPress: () => history.control.onValueChange(!history.control.value),
                }}
              />
            ),
          },
          {
            key: "phone-time",
            visible: !minorModeEnabled,
            content: (
              <SettingSwitch
                icon="clock"
                title={t("settings.phoneMessageTime")}
                description={t("settings.phoneMessageTimeDescription")}
                control={phoneTime}
              />
            ),
          },
        ]}
      />
      <Section
        title={t("settings.privacySafety")}
        items={[
          {
            key: "account-security",
            content: (
              <SettingRow icon="user" title={t("accountDeletion.securityTitle")} onPress={opens("account-security")} />
            ),
          },
          {
            key: "minor-mode",
            content: (
              <SettingRow
                icon="shield"
                title={t("settings.minorMode")}
                value={t(minorModeEnabled ? "settings.minorModeEnabledStatus" : "settings.minorModeDisabledStatus")}
                onPress={opens("minor-mode")}
              />
            ),
          },
          {
            key: "privacy",
            content: <SettingRow icon="lock" title={t("settings.privacyStatement")} onPress={opens("privacy")} />,
          },
        ]}
      />
      <Section
        title={t("settings.helpAbout")}
        items={[
          {
            key: "feedback",
            content: <SettingRow icon="message-circle" title={t("settings.feedback")} onPress={opens("feedback")} />,
          },
          {
            key: "about",
            content: (
              <SettingRow
                icon="info"
                title={t("settings.aboutOstrel")}
                value={t("settings.versionInformation")}
                onPress={opens("about")}
              />
            ),
          },
        ]}
      />
      <ProductButton
        variant="secondary"
        pill={false}
        label={t("settings.logout")}
        action={{ accessibilityRole: "button", accessibilityLabel: t("settings.logout"), onPress: onLogout }}
      >
        <ProductText role="label" tone="danger">
          {t("settings.logout")}
        </ProductText>
      </ProductButton>
    </SettingsFrame>
  );
}

/**
 * The type of `items` is taken from ProductListGroup, so the two cannot drift apart. The header
 * role lets screen readers announce the title as a heading.
 */
function Section({ title, items }: { title: string; items: ComponentProps<typeof ProductListGroup>["items"] }) {
  return (
    <View className="gap-2">
      <ProductText role="label" tone="secondary" accessibilityRole="header" className="px-1">
        {title}
      </ProductText>
      <ProductListGroup className="px-4" items={items} />
    </View>
  );
}

/**
 * The row properties are picked from ProductRow and keep its types. Any other row property has to
 * be added to this list before a caller can pass it.
 */
type SettingSwitchProps = Pick<ComponentProps<typeof ProductRow>, "icon" | "title" | "description" | "action"> & {
  /**
   * Spread whole onto ProductSwitch, so its field names have to match the properties of that
   * component.
   */
  control: SwitchBinding;
  /** The title unless given. */
  switchLabel?: string;
};

/**
 * Separates what belongs to the switch from what belongs to the row. `Icon` and `trailing` come
 * after the spread and therefore win over it. Only history editing passes a `switchLabel`, since
 * there the row is a button of its own beside the switch. The other switches are announced by
 * their title.
 */
const SettingSwitch = ({ control, switchLabel, ...row }: SettingSwitchProps) => (
  <ProductRow
    {...row}
    Icon={PresentationIcon}
    trailing={<ProductSwitch {...control} accessibilityLabel={switchLabel ?? row.title} />}
  />
);
