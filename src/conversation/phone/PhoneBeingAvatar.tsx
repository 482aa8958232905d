import { useRouter } from "expo-router";
import { Pressable } from "react-native";
import { isAssistant, useCanEditAssistant } from "@/core/assistant";
import { useTranslation } from "@/core/i18n";
import type { BeingIdentity } from "@/data/projections/chats";
import { BeingAvatar } from "@/ui/kit";

type PhoneBeingAvatarProps = {
  being: BeingIdentity | null | undefined;
  size: number;
  shape?: "circle" | "rounded";
  cornerRadius?: number;
  /**
   * The avatar doesn't open the being's page. Ignored for the assistant, whose page opens for everybody who may edit
   * it.
   */
  static?: boolean;
};

/** A being's avatar on the phone's pages. A tap opens the page where the being is edited. */
export function PhoneBeingAvatar({ being, size, shape, cornerRadius, static: isStatic }: PhoneBeingAvatarProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const canEditAssistant = useCanEditAssistant();
  const name = being?.beingName || "Being";
  const avatar = (
    <BeingAvatar
      uiEditable
      beingId={being?.beingId}
      name={name}
      symbol={being?.avatarSymbol}
      avatarRef={being?.avatarRef}
      fallback={isAssistant(being) ? "brand" : undefined}
      size={size}
      shape={shape}
      cornerRadius={cornerRadius}
    />
  );
  const opens = being && (isAssistant(being) ? canEditAssistant : !isStatic);
  if (!opens) return avatar;
  const { beingId } = being;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("being.editAccessibility", { name })}
      onPress={() => router.navigate({ pathname: "/beings/[beingId]", params: { beingId, source: "phone" } })}
      className="active:opacity-65"
      style={{ width: size, height: size }}
    >
      {avatar}
    </Pressable>
  );
}
