import { useRef, type Ref } from "react";
import { View, type HostInstance } from "react-native";
import { PhoneBeingAvatar } from "@/conversation/phone/PhoneBeingAvatar";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import { PhonePresentationIcon, Presentation, useCustomPresentation } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { useChatSurface } from "@/ui/surface";

/** Where the words of the murmur stand within their row. */
export type MurmurFrame = { footerHeight: number; top: number; height: number };

type MurmurRowProps = {
  being: BeingIdentity | undefined;
  text: string;
  /** Called after every layout, since the text may have moved. */
  onMeasured: (frame: MurmurFrame) => void;
};

const rectOf = ({ current }: { current: HostInstance | null }) => current?.getBoundingClientRect();

/** A murmur: what the being says to itself. Shown as the last row of the conversation. */
export function MurmurRow({ being, text, onMeasured }: MurmurRowProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { fill } = useChatSurface();
  const customBubble = useCustomPresentation(true);
  const row = useRef<HostInstance>(null);
  const words = useRef<HostInstance>(null);
  const look = colors.phoneOutputState;

  const measure = () => {
    const [outer, inner] = [rectOf(row), rectOf(words)];
    if (outer && inner) onMeasured({ footerHeight: outer.height, top: inner.y - outer.y, height: inner.height });
  };
  const body = (
    <View
      onLayout={measure}
      className="gap-1 rounded-2xl px-3.5 py-2.5"
      style={
        customBubble ? undefined : { borderWidth: 1, borderColor: look.border, backgroundColor: fill(look.background) }
      }
    >
      <View className="flex-row items-center gap-1.5">
        <PhonePresentationIcon name="sparkles" size={12} color={look.accent} />
        <Text className="font-geist-medium text-[11px]/[16px]" style={{ color: look.accent }}>
          {t("phone.murmur")}
        </Text>
      </View>
      <Text
        ref={words as Ref<never>}
        aria-live="polite"
        className="font-geist text-[13px]/[20px] text-ostrel-secondary"
        style={{ fontStyle: "italic" }}
      >
        {text}
      </Text>
    </View>
  );
  return (
    <View ref={row} onLayout={measure} style={{ paddingTop: 10 }}>
      <Presentation
        name="PhoneMessage"
        data={{
          customBubble,
          role: "assistant",
          kind: "output_state",
          withdrawn: false,
          showAvatar: true,
          avatar: <PhoneBeingAvatar being={being} size={28} cornerRadius={8} />,
          body: () => body,
        }}
      />
    </View>
  );
}
