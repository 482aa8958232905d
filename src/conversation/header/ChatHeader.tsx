import type { ReactNode, Ref } from "react";
import type { HostInstance } from "react-native";
import { useTranslation } from "@/core/i18n";
import { modelDisplayName } from "@/core/shared/modelLabels";
import type { BeingIdentity } from "@/data/projections/chats";
import { Presentation, PresentationIcon, usePresentationEnvironment, type HeaderPresentationData } from "@/slots/seam";
import { useTheme, type ThemeColors } from "@/slots/theme";
import { beingNameOf, IdentityAvatar } from "@/ui/kit/IdentityAvatar";
import { useChatSurface } from "@/ui/surface";
import type { MemoryLevel } from "./memoryLevels";

type ChatHeaderProps = {
  being: BeingIdentity | null;
  /** Stands in place of the being's avatar. */
  avatar?: ReactNode;
  modelName: string;
  /** Whether the user's skin may draw the header. */
  uiEditable?: boolean;
  minorMode?: boolean;
  leftIcon?: string;
  leftAccessibilityLabel: string;
  leftBadge?: boolean;
  onLeftPress: () => void;
  onBeingPress?: () => void;
  onModelPress?: () => void;
  memoryLevel?: MemoryLevel;
  memoryMenuOpen?: boolean;
  memoryLevelChanging?: boolean;
  memoryPalette?: ThemeColors["memoryLevels"];
  /** Without it there is no memory control. */
  onMemoryPress?: () => void;
  memoryAnchorRef?: Ref<HostInstance>;
  onPreviousUserMessage?: () => void;
  rightAccessory?: ReactNode;
  identityContent?: ReactNode;
};

/** The bar above a conversation. Its left button opens the list of chats or, on the phone, goes back. */
export function ChatHeader(props: ChatHeaderProps) {
  const { being, onBeingPress, onModelPress, memoryLevel = "off", onMemoryPress, onPreviousUserMessage } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const surface = useChatSurface();
  const { pageKind } = usePresentationEnvironment();
  const palette = (props.memoryPalette ?? colors.memoryLevels)[memoryLevel];
  const name = beingNameOf(being);
  const modelName = modelDisplayName(props.modelName, t);
  const level = t(`chat.memoryLevels.${memoryLevel}`);
  const hasMemory = !props.minorMode && onMemoryPress !== undefined;
  const changeModel = t("chat.changeModel", { name: modelName });
  const onAvatarPress = onBeingPress ?? onModelPress;

  const identity = {
    backgroundColor: surface.enabled ? surface.fill(colors.surface) : "transparent",
    name,
    modelName,
    staticIdentity: !props.modelName && !onAvatarPress,
    avatar: props.avatar ?? <IdentityAvatar being={being} size={30} uiEditable={props.uiEditable} />,
    avatarAction: onAvatarPress && { label: onBeingPress ? name : changeModel, onPress: onAvatarPress },
    modelAction: onModelPress && { label: changeModel, onPress: onModelPress },
    accessory: props.rightAccessory,
    identityContent: props.identityContent,
    Icon: PresentationIcon,
  };
  const left: HeaderPresentationData["history"] = {
    label: props.leftAccessibilityLabel,
    onPress: props.onLeftPress,
    icon: props.leftIcon ?? "menu",
    badge: Boolean(props.leftBadge),
  };

  if (pageKind === "phone-conversation") {
    return (
      <Presentation
        name="PhoneConversationHeader"
        enabled={Boolean(props.uiEditable)}
        data={{ ...identity, back: left }}
      />
    );
  }
  return (
    <Presentation
      name="Header"
      enabled={Boolean(props.uiEditable)}
      locked={Boolean(props.memoryMenuOpen)}
      data={{
        ...identity,
        history: left,
        memoryLabel: hasMemory && memoryLevel !== "off" ? t("chat.memoryOfLevel", { level }) : "",
        memoryColor: palette.text,
        previous: onPreviousUserMessage && { label: t("chat.previousMessage"), onPress: onPreviousUserMessage },
        memory: hasMemory
          ? {
              label: t("chat.memoryStrengthAccessibility", { level }),
              onPress: onMemoryPress,
              disabled: props.memoryLevelChanging,
              expanded: Boolean(props.memoryMenuOpen),
              color: memoryLevel === "off" ? colors.secondary : palette.icon,
              anchorRef: props.memoryAnchorRef,
            }
          : undefined,
      }}
    />
  );
}
