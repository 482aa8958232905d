import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import { useStore } from "zustand";
import { useTranslation } from "@/core/i18n";
import { sessionStore } from "@/session/state";
import type { PhoneAccountPresentationData } from "@/slots/builtin/types";
import { PhonePresentationIcon, PresentationIcon } from "@/slots/seam/icons";
import { Presentation } from "@/slots/seam/Presentation";
import { useTheme } from "@/slots/theme";
import { UserAvatar } from "./avatars";
import { ProductText } from "./ProductText";

type UserAccountSummaryProps = {
  name: string;
  identifier: string;
  /** Shown in place of the identifier. */
  description?: string;
  avatar: ReactNode;
  betaPartner?: boolean;
  /** A card instead of a plain row. */
  compact?: boolean;
  actionLabel?: string;
  onPress?: () => void;
};

export function UserAccountSummary(props: UserAccountSummaryProps) {
  const { name, identifier, description, avatar, betaPartner, compact, actionLabel, onPress } = props;
  const data = useAccountData({ name, identifier: description ?? identifier, avatar, betaPartner, onPress });
  const variant = compact ? "card" : "plain";
  const open = { ...data.open, label: actionLabel ?? name };
  return <Presentation name="PhoneAccount" data={{ ...data, variant, actionLabel, open }} />;
}

type UserAccountOverviewProps = Partial<UserAccountSummaryProps> & { uiEditable?: boolean };

/** The signed-in account, as pages that lead to its settings show it. */
export function UserAccountOverview({ uiEditable, ...summary }: UserAccountOverviewProps) {
  const { t } = useTranslation();
  const me = useStore(sessionStore, (state) => state.me);
  const account = {
    name: me?.preferredName || me?.email || me?.phone || t("settings.defaultName"),
    identifier: me?.phone || me?.email || t("settings.signedIn"),
    betaPartner: me?.betaPartner,
    avatar: <UserAvatar size={summary.compact ? 44 : 48} uiEditable={uiEditable} />,
  };
  const data = useAccountData({ ...account, onPress: summary.onPress });
  if (summary.compact && uiEditable) return <Presentation name="PhoneAccount" data={data} />;
  return <UserAccountSummary {...summary} {...account} />;
}

type Account = Pick<UserAccountSummaryProps, "name" | "identifier" | "avatar" | "betaPartner" | "onPress">;

function useAccountData({ name, identifier, avatar, betaPartner, onPress }: Account): PhoneAccountPresentationData {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return {
    name,
    identifier,
    avatar,
    badge: betaPartner ? t("settings.betaPartnerBadge") : "",
    badgeColors: colors.betaPartner,
    open: { label: name, disabled: !onPress, onPress: () => onPress?.() },
    Icon: PhonePresentationIcon,
  };
}

type UserAvatarSettingEntryProps = {
  /** Worked out from the preview and the stored avatar when absent. */
  hasAvatar?: boolean;
  previewUri?: string;
  label?: string;
  title?: string;
  description?: string;
  actionLabel?: string;
  /** A row of a larger card instead of a card. */
  embedded?: boolean;
  onPress: () => void;
};

export function UserAvatarSettingEntry(props: UserAvatarSettingEntryProps) {
  const { previewUri, label, description, embedded, onPress } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const avatarRef = useStore(sessionStore, (state) => state.me?.avatarRef);
  const hasAvatar = props.hasAvatar ?? Boolean(previewUri || avatarRef?.trim());
  const title = props.title ?? t("userAvatar.entryTitle");
  const frame = embedded ? "min-h-22" : "h-20 rounded-2xl border border-ostrel-border bg-ostrel-surface-raised px-4";
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      className={`flex-row items-center gap-3 active:opacity-65 ${frame}`}
    >
      <View>
        <UserAvatar size={58} previewUri={previewUri} label={label} />
        <View className="absolute -bottom-0.5 -right-0.5 size-6 items-center justify-center rounded-full border-2 border-ostrel-surface-raised bg-ostrel-accent-solid">
          <PresentationIcon name="camera" size={12} color={colors.onAccent} />
        </View>
      </View>
      <View className="flex-1">
        <ProductText role="label">{title}</ProductText>
        {description ? (
          <ProductText role="caption" tone="secondary" numberOfLines={embedded ? 2 : 1}>
            {description}
          </ProductText>
        ) : null}
      </View>
      <ProductText role="caption" tone="accent">
        {props.actionLabel ?? t(hasAvatar ? "userAvatar.entryUpdated" : "userAvatar.entryAction")}
      </ProductText>
    </Pressable>
  );
}
