/*
 * Provides what a chat page shows when it has no chat to draw: a general card with a title, a text
 * and perhaps a button, two ready-made uses of that card, and a loading state. The card leaves its
 * action to the caller, and BeingNeeded passes one that opens the page for a first being.
 */
import { useRouter } from "expo-router";
import { ActivityIndicator, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { QUIET_MS, useHasLasted } from "@/core/shared/useHasLasted";
import { useTheme } from "@/slots/theme";
import { PrimaryButton, ProductSurface, ProductText } from "@/ui/kit";

type EmptyStateCardProps = {
  title: string;
  description: string;
  /**
   * The button is drawn only if both the label and the action are given; one alone has no effect.
   */
  actionLabel?: string;
  onAction?: () => void;
  /** True inside the chat's frame, which has its own background. */
  framed?: boolean;
};

/** Fills the screen when there is no chat to show. */
export function EmptyStateCard({ title, description, actionLabel, onAction, framed }: EmptyStateCardProps) {
  return (
    <View className={`flex-1 items-center justify-center px-6 ${framed ? "" : "bg-ostrel-surface"}`}>
      <ProductSurface variant="card" className="w-full max-w-[360px] items-center gap-2 px-6 py-8">
        <ProductText role="heading" className="text-center">
          {title}
        </ProductText>
        <ProductText tone="secondary" className="text-center">
          {description}
        </ProductText>
        {actionLabel && onAction && (
          <View className="mt-4 self-stretch">
            <PrimaryButton label={actionLabel} onPress={onAction} />
          </View>
        )}
      </ProductSurface>
    </View>
  );
}

export function ChatRouteLoadingState() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  // The spinner and its text wait for this, so a load that ends sooner shows only the plain
  // background and nothing flashes.
  const isSlow = useHasLasted(QUIET_MS);
  return (
    <View className="flex-1 items-center justify-center gap-3 bg-ostrel-surface">
      {isSlow && <ActivityIndicator color={colors.accent} />}
      {isSlow && (
        <ProductText role="caption" tone="muted">
          {t("chat.loadingConversation")}
        </ProductText>
      )}
    </View>
  );
}

/**
 * Passes no action, so this card has no button.
 */
export function SignInNeeded() {
  const { t } = useTranslation();
  return <EmptyStateCard title={t("chat.loginRequiredTitle")} description={t("chat.loginRequiredDescription")} />;
}

/** Shown to users who have deleted all their beings. */
export function BeingNeeded() {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <EmptyStateCard
      framed
      title={t("phone.createFirstBeingTitle")}
      description={t("phone.createFirstBeingDescription")}
      actionLabel={t("phone.createFirstBeingAction")}
      onAction={() => router.navigate("/beings/start")}
    />
  );
}
