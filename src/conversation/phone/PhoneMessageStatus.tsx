import { Pressable, View, type StyleProp, type ViewStyle } from "react-native";
import { MessageSendingStatus, QUIET_SEND_MS } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { useHasLasted } from "@/core/shared/useHasLasted";
import { Text } from "@/ui/kit";

type PhoneMessageStatusProps = {
  sending?: boolean;
  /** What the server is doing with the message at the moment. */
  waiting?: string;
  /** The server has stopped trying to process the picture. */
  abandoned?: boolean;
  onRetry?: () => void;
  retryLabel?: string;
  style?: StyleProp<ViewStyle>;
};

/** The status of a message that isn't finished yet. */
export function PhoneMessageStatus(props: PhoneMessageStatusProps) {
  const { sending, waiting, abandoned, onRetry, retryLabel, style } = props;
  const { t } = useTranslation();
  if (!sending && !waiting && !abandoned && !onRetry) return null;
  return (
    <View style={[{ alignItems: "flex-end" }, style]}>
      {onRetry && !abandoned && <StatusButton label={retryLabel ?? t("phone.retryImage")} onPress={onRetry} />}
      {abandoned && (
        <Text className="py-1 font-geist text-[12px]/[18px] text-ostrel-muted">{t("phone.imageAbandoned")}</Text>
      )}
      {(waiting || sending) && <Waiting key={waiting} label={waiting} />}
    </View>
  );
}

const Waiting = ({ label }: { label?: string }) =>
  useHasLasted(QUIET_SEND_MS) && <MessageSendingStatus label={label} />;

export function StatusButton({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      className="min-h-10 justify-center active:opacity-65"
    >
      <Text className="font-geist-medium text-[12px]/[18px] text-ostrel-accent">{label}</Text>
    </Pressable>
  );
}
