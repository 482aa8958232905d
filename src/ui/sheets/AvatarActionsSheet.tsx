/*
 * Offers a new photo or a new frame for an avatar, and puts the chosen action off until the sheet
 * is gone. A tap on a row only notes the choice in a ref and calls `onClose`; the owner then hides
 * the sheet, and `onDismiss` reads the note and calls the matching callback. Cancelling takes the
 * same path with an empty note, so nothing follows.
 */
import { useRef } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam/icons";
import { ProductButton, ProductRow } from "../kit/controls";
import { ProductListGroup } from "../kit/ProductSurface";
import { ProductBottomSheet } from "./ProductBottomSheet";
import { SheetHead } from "./SheetHead";

type AvatarActionsSheetProps = {
  visible: boolean;
  /**
   * Turns off both rows, while cancelling and closing stay possible.
   */
  disabled?: boolean;
  /** The frame that the avatar wears now. */
  frameName: string;
  /**
   * With "profile" the rows become "profile-change-avatar-action" and "profile-frame-action".
   */
  testIDPrefix: string;
  /**
   * Also called after a row was tapped, so it doesn't mean that the user cancelled.
   */
  onClose: () => void;
  onChangeAvatar: () => void;
  /** Without it there are no frames to choose from. */
  onChooseFrame?: () => void;
};

/**
 * The actions for an avatar. The chosen one starts once this sheet has closed, because two sheets can't be open
 * together.
 */
export function AvatarActionsSheet(props: AvatarActionsSheetProps) {
  const { visible, disabled = false, frameName, testIDPrefix, onClose, onChangeAvatar, onChooseFrame } = props;
  const { t } = useTranslation();
  // A ref, because the choice must outlast the renders between tap and dismissal and needs no
  // render itself.
  const chosen = useRef<"avatar" | "frame">(undefined);
  const close = (choice?: "avatar" | "frame") => {
    // Written even without a choice, so that cancelling wipes an earlier tap.
    chosen.current = choice;
    onClose();
  };
  const action = (choice: "avatar" | "frame", name: string, accessibilityLabel: string) => ({
    accessibilityRole: "button" as const,
    accessibilityLabel,
    testID: `${testIDPrefix}-${name}-action`,
    disabled,
    onPress: () => close(choice),
  });
  return (
    <ProductBottomSheet
      layout="content"
      visible={visible}
      maxWidth={600}
      contentContainerClassName="px-5 pb-4"
      header={<SheetHead title={t("benefits.avatarActions")} onClose={() => close()} />}
      footer={
        <View className="px-5 pb-4">
          <ProductButton label={t("common.cancel")} variant="secondary" action={{ onPress: () => close() }} />
        </View>
      }
      onClose={() => close()}
      onDismiss={() => {
        const choice = chosen.current;
        // Cleared before anything else happens, or a later dismissal without a choice would repeat
        // this one.
        chosen.current = undefined;
        // The actions may have been disabled between the tap and the dismissal; the choice is then
        // dropped, not kept for later.
        if (disabled) return;
        if (choice === "avatar") onChangeAvatar();
        if (choice === "frame") onChooseFrame?.();
      }}
    >
      <ProductListGroup
        className="px-4"
        items={[
          {
            key: "avatar",
            content: (
              <ProductRow
                icon="camera"
                Icon={PresentationIcon}
                title={t("benefits.changeAvatar")}
                description={t("benefits.avatarPhotoHint")}
                action={action("avatar", "change-avatar", t("benefits.changeAvatar"))}
              />
            ),
          },
          {
            key: "frame",
            visible: onChooseFrame !== undefined,
            content: (
              <ProductRow
                icon="award"
                Icon={PresentationIcon}
                title={t("benefits.chooseFrame")}
                description={t("benefits.currentFrame", { name: frameName })}
                action={action("frame", "frame", t("benefits.chooseFrame"))}
              />
            ),
          },
        ]}
      />
    </ProductBottomSheet>
  );
}
