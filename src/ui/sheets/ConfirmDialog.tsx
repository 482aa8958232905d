/*
 * Asks the user to confirm or cancel, with room for a second action, a checkbox and content of the
 * caller's. `ConfirmDialog` supplies the window and handles the back button, then hands all other
 * props to `ConfirmDialogContent`, which draws the card and can also be used without that window.
 * Visibility and the checkbox's value belong to the owner: a press calls back, and the dialog
 * changes only once new props arrive.
 */
import type { ReactNode } from "react";
import { Pressable, useWindowDimensions, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { DOUBLE_TAP_MS, useHasLasted } from "@/core/shared/useHasLasted";
import { usePresentationInteractionLock } from "@/slots/seam/Presentation";
import { Text } from "@/slots/theme/Text";
import { ProductButton } from "../kit/controls";
import { ProductSurface } from "../kit/ProductSurface";
import { ProductText } from "../kit/ProductText";
import { ScrollArea } from "../kit/ScrollArea";
import { FeedbackModal } from "./FeedbackModal";

type Variant = "normal" | "destructive";

/**
 * `onConfirm` receives no arguments, so the owner must keep the value from `onChange` and read it
 * there.
 */
type ConfirmDialogCheckbox = { label: string; checked: boolean; onChange: (checked: boolean) => void };

type ConfirmDialogContentProps = {
  /**
   * Also the card's React key inside `ConfirmDialog`: a new title while the dialog is open
   * remounts the card, which restarts the double-tap wait and discards any state held in
   * `children`.
   */
  title: string;
  /**
   * An empty text is treated like a missing one and takes up no space.
   */
  message?: string;
  confirmLabel?: string;
  cancelLabel?: string;
  secondaryLabel?: string;
  /**
   * Needs `secondaryLabel` beside it; either one alone shows no button.
   */
  onSecondary?: () => void;
  variant?: Variant;
  /**
   * Selects the look of the second button only; the double-tap wait applies to the confirm button.
   */
  secondaryVariant?: Variant;
  /**
   * Works together with the double-tap wait: the confirm button responds only when neither holds
   * it back.
   */
  confirmDisabled?: boolean;
  /** Also keeps the close button and the back button from dismissing the dialog. */
  cancelDisabled?: boolean;
  showClose?: boolean;
  /**
   * Serves the cancel button and the × alike, and the back button too unless `onRequestClose` is
   * given.
   */
  onCancel: () => void;
  onConfirm: () => void;
  checkbox?: ConfirmDialogCheckbox;
  /**
   * Placed below the checkbox inside the scrolling part, so tall content scrolls while the buttons
   * stay in view.
   */
  children?: ReactNode;
};

export type ConfirmDialogProps = ConfirmDialogContentProps & {
  visible: boolean;
  /** Called instead of `onCancel` when the user presses the back button. */
  onRequestClose?: () => void;
};

/** Asks before something happens. It never closes itself: every button only tells the owner. */
export function ConfirmDialog({ visible, onRequestClose, ...content }: ConfirmDialogProps) {
  usePresentationInteractionLock(visible);
  const dismiss = onRequestClose ?? content.onCancel;
  return (
    <FeedbackModal
      visible={visible}
      transparent
      animationType="fade"
      presentationStyle="overFullScreen"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={() => {
        // Doing nothing here is enough to refuse the back button, because the window stays open
        // for as long as `visible` is true.
        if (!content.cancelDisabled) dismiss();
      }}
    >
      <ConfirmDialogContent key={content.title} {...content} />
    </FeedbackModal>
  );
}

/** The card alone, for callers that sit in a modal or sheet of their own. */
export function ConfirmDialogContent(props: ConfirmDialogContentProps) {
  const { title, message, checkbox, cancelDisabled, onCancel } = props;
  const { t } = useTranslation();
  // Caps the card at 85% of the window, following rotation and resizing: a window 800 high allows
  // 680. Beyond that the scroll area shrinks, not the row of buttons.
  const { height } = useWindowDimensions();
  // Decides both the confirm button's colour and whether it waits: a normal dialog can be
  // confirmed at once, a destructive one only after `DOUBLE_TAP_MS`.
  const isDestructive = props.variant === "destructive";
  // The second tap of a double tap may land on this dialog. It must not confirm anything destructive.
  const isAsked = useHasLasted(DOUBLE_TAP_MS) || !isDestructive;
  // Falsy unless both label and handler are there, so that it can serve below as the test for the
  // layout too.
  const secondary = props.secondaryLabel !== undefined &&
    props.onSecondary && {
      label: props.secondaryLabel,
      onPress: props.onSecondary,
    };
  const cancelLabel = props.cancelLabel ?? t("common.cancel");
  const confirmLabel = props.confirmLabel ?? t("common.confirm");
  // Two buttons share one row in equal halves. A third makes them stack, where growing to fill the
  // free space would be wrong.
  const buttonClass = secondary ? undefined : "flex-1";

  return (
    <View className="flex-1 items-center justify-center bg-ostrel-overlay px-6">
      <ProductSurface
        variant="dialog"
        role="dialog"
        aria-label={title}
        className="w-full max-w-[360px] p-5"
        style={{ maxHeight: height * 0.85 }}
      >
        {/* It reaches into the card's margin, or it would cut the close button's touch area. */}
        <ScrollArea className="-mx-3 -my-2 shrink grow-0" contentContainerClassName="px-3 py-2">
          <View className="flex-row items-center">
            <ProductText role="title" accessibilityRole="header" className="flex-1">
              {title}
            </ProductText>
            {props.showClose && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={t("common.close")}
                disabled={cancelDisabled}
                onPress={onCancel}
                className="-my-2 -mr-3 min-h-11 min-w-11 items-center justify-center active:opacity-65"
              >
                <Text className="font-geist text-[24px]/[28px] text-ostrel-secondary">×</Text>
              </Pressable>
            )}
          </View>
          {message ? (
            <ProductText tone="secondary" className="mt-3">
              {message}
            </ProductText>
          ) : null}
          {checkbox && <DialogCheckbox {...checkbox} />}
          {props.children}
        </ScrollArea>
        <View className={`mt-6 gap-2 ${secondary ? "" : "flex-row items-center"}`}>
          <View className={buttonClass}>
            <ProductButton
              variant="secondary"
              label={cancelLabel}
              action={{ accessibilityLabel: cancelLabel, disabled: cancelDisabled, onPress: onCancel }}
            />
          </View>
          {secondary && (
            <ProductButton
              variant={props.secondaryVariant === "destructive" ? "danger-soft" : "secondary"}
              label={secondary.label}
              action={{ accessibilityLabel: secondary.label, onPress: secondary.onPress }}
            />
          )}
          <View className={buttonClass}>
            <ProductButton
              variant={isDestructive ? "danger" : "primary"}
              label={confirmLabel}
              action={{
                accessibilityLabel: confirmLabel,
                disabled: props.confirmDisabled || !isAsked,
                onPress: props.onConfirm,
              }}
            />
          </View>
        </View>
      </ProductSurface>
    </View>
  );
}

/**
 * Holds no state: a press reports the opposite of `checked`, and the mark stays as it was until
 * the owner passes the new value back.
 */
function DialogCheckbox({ label, checked, onChange }: ConfirmDialogCheckbox) {
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={label}
      aria-checked={checked}
      onPress={() => onChange(!checked)}
      className="mt-4 min-h-11 flex-row items-center gap-2 active:opacity-65"
    >
      <Text className="text-[20px] text-ostrel-accent">{checked ? "☑" : "☐"}</Text>
      <Text className="shrink font-geist text-[14px]/[20px] text-ostrel-secondary">{label}</Text>
    </Pressable>
  );
}
