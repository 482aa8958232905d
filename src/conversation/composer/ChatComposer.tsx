import { useEffect, useImperativeHandle, useRef, useState, type ReactElement, type ReactNode, type Ref } from "react";
import { StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { DOUBLE_TAP_MS } from "@/core/shared/useHasLasted";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { systemClock } from "@/platform/clock";
import {
  PhonePresentationIcon,
  Presentation,
  PresentationIcon,
  useChatLayout,
  usePresentationEnvironment,
  type ComposerPresentationData,
  type ComposerSubmit,
  type PhoneComposerPresentationData,
} from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { chatComposerInputStyle, ChatTextInput, type ChatTextInputProps } from "@/ui/input/ChatTextInput";
import { useChatInputLayout } from "@/ui/input/useChatInputLayout";
import { logKeyboardDiagnostic, useToastsAboveMenu } from "@/ui/keyboard";
import { Text } from "@/ui/kit";
import { useChatSurface } from "@/ui/surface";
import { touchCount } from "@/ui/touch/TouchGuard";
import { isImage, uploadLimits } from "../attachments/uploadLimits";
import { MenuBackdrop } from "../menus";
import { conversationColumn } from "../messages";
import { ComposerExtrasContext, type ComposerExtras } from "./composerExtras";
import { StagedAttachments, stagedAttachmentsHeight } from "./StagedAttachments";
import { useComposerSend, type SendMessage } from "./useComposerSend";
import type { AttachmentStage } from "./useReturnedAttachments";

const MAX_LENGTH = 5000;
const COUNTER_FROM = 4500;
/** Texts that came back from failed messages can exceed the limit, but never by this much. */
const MOST_TYPED = 20 * MAX_LENGTH;
const MENU_HEIGHT = 148;

export type ChatComposerProps = {
  /** Key under which the conversation's draft is stored. It survives restarts. */
  draftKey: string;
  canSend: boolean;
  /** Resolves with true once the message has been sent. */
  sendMessage: SendMessage;
  /** Whether the user may type. By default, the same as `canSend`. */
  allowDraftEditing?: boolean;
  activeUserId?: string | null;
  placeholder?: string;
  /** Shown while the user may not type. */
  disabledPlaceholder?: string;
  /** The submit button stops the running reply. */
  showStopReply?: boolean;
  canStopReply?: boolean;
  stopPending?: boolean;
  stopReply?: () => Promise<boolean>;
  /** What the submit button does while the composer is empty. */
  emptyAction?: { label: string; onPress: () => void };
  /** The text of a failed message, which is put back into the draft. */
  failedDraft?: string;
  onFailedDraftConsumed?: () => void;
  /** Receives the attachments of a failed message. */
  stageRef?: Ref<AttachmentStage>;
  attachmentsEnabled?: boolean;
  attachmentMenuOpen?: boolean;
  onAttachmentMenuOpenChange?: (open: boolean) => void;
  /** The attachment menu. */
  extraItems?: (imageCount: number, onSelected: (attachments: ChatAttachmentDraft[]) => void) => ReactNode;
  /** Whether the user's skin may draw the composer. */
  uiEditable?: boolean;
  inputRef?: ChatTextInputProps["inputRef"];
  onInputFocus?: ChatTextInputProps["onFocus"];
  onInputBlur?: ChatTextInputProps["onBlur"];
  /** Wraps the input, for example with speech input. */
  renderInput?: (input: ReactElement) => ReactNode;
  inputAccessory?: ReactNode;
  belowInput?: ReactNode;
  inputCornerRadius?: number;
  footerText?: string;
  /** Controls that only the phone's composer has. */
  phoneControls?: Partial<PhoneComposerPresentationData>;
};

/** The composer of every conversation. The current skin draws it, this component controls it. */
export function ChatComposer(props: ChatComposerProps) {
  const { canSend, attachmentsEnabled, uiEditable = false, onAttachmentMenuOpenChange } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const surface = useChatSurface();
  const layout = useChatLayout(uiEditable);
  const { pageKind } = usePresentationEnvironment();
  const storageError = useChatDraftStore((state) => state.storageError);
  const maxImageCount = useClientSettings((state) => uploadLimits(state).imageCount);
  const [composerHeight, setComposerHeight] = useState(90);
  const [extras, setExtras] = useState<ComposerExtras>({});
  const closeMenu = () => onAttachmentMenuOpenChange?.(false);
  const composing = useComposerSend({ ...props, onSent: closeMenu });
  const { ready, attachments, stage, choose, unstage, draft, sending, isInTalk, isLeaving, send, changeDraft } =
    composing;
  useRestoredDraft(props);
  useImperativeHandle(props.stageRef, () => ({ stage, unstage }), [stage, unstage]);

  const draftEditing = props.allowDraftEditing ?? canSend;
  const editable = ready && draftEditing;
  // The next message may be submitted while one is still being sent.
  const canSendDraft = ready && !isLeaving && (isInTalk ? draftEditing : canSend) && draft.trim() !== "";
  const menuOpen = attachmentsEnabled && props.attachmentMenuOpen && !sending;
  useToastsAboveMenu(menuOpen ? MENU_HEIGHT : 0);
  const shownAttachments = attachmentsEnabled && !sending ? attachments : [];
  const inputLayout = useChatInputLayout(draft, { minInputHeight: 40 });
  const withoutSecondTap = useWithoutSecondTap();
  const submit: ComposerSubmit = extras.submit
    ? { enabled: !extras.submit.disabled, emptyAction: false, stopping: false, ...extras.submit }
    : submitAction(props, { draft, canSendDraft, sending, send, t });

  const inputProps = useFieldProps(props, { draft, changeDraft, editable, draftEditing, isLeaving, inputLayout });
  const data: ComposerPresentationData = {
    Input: ChatTextInput,
    inputProps,
    wrapInput: props.renderInput,
    inputAccessory: props.inputAccessory,
    inputHeight: inputLayout.inputHeight,
    maxHeight: inputLayout.maxContainerHeight,
    cornerRadius: props.inputCornerRadius ?? 26,
    fill: surface.mist(colors.soft),
    attach: attachmentsEnabled
      ? {
          label: t("chat.addAttachment"),
          onPress: () => onAttachmentMenuOpenChange?.(!props.attachmentMenuOpen),
          disabled: !canSend || sending,
          open: props.attachmentMenuOpen,
        }
      : undefined,
    submit: withoutSecondTap(submit),
    footer: props.footerText ?? t("chat.aiDisclaimer"),
    counter: draft.length >= COUNTER_FROM ? `${draft.length}/${MAX_LENGTH}` : "",
    counterExceeded: draft.length >= MAX_LENGTH,
    belowInput: props.belowInput,
    Icon: PresentationIcon,
  };

  return (
    <View
      onLayout={({ nativeEvent }) => {
        const { x, y, width, height } = nativeEvent.layout;
        logKeyboardDiagnostic("composer_layout_event", { x, y, width, height });
      }}
      style={[conversationColumn, layout.composer, menuOpen && styles.raised]}
    >
      {storageError && (
        <Text role="alert" className="font-geist" style={[styles.alert, { color: colors.danger }]}>
          {t("chat.recovery.storageFailed")}
        </Text>
      )}
      {shownAttachments.length > 0 && (
        <StagedAttachments
          attachments={shownAttachments}
          maxImageCount={maxImageCount}
          disabled={!editable}
          onRemove={(attachment) => unstage([attachment])}
        />
      )}
      <View onLayout={({ nativeEvent }) => setComposerHeight(Math.ceil(nativeEvent.layout.height))}>
        {extras.above}
        <ComposerExtrasContext value={setExtras}>
          {pageKind === "phone-conversation" ? (
            <Presentation
              name="PhoneComposer"
              enabled={uiEditable}
              locked={menuOpen}
              data={{ ...data, Icon: PhonePresentationIcon, quoteText: "", quoteLabel: "", ...props.phoneControls }}
            />
          ) : (
            <Presentation name="Composer" enabled={uiEditable} locked={menuOpen} data={data} />
          )}
        </ComposerExtrasContext>
      </View>
      {menuOpen && (
        <>
          <MenuBackdrop label={t("chat.closeAttachmentMenu")} onPress={closeMenu} />
          <View
            pointerEvents="box-none"
            style={[styles.menu, { bottom: composerHeight + stagedAttachmentsHeight(shownAttachments) }]}
          >
            {props.extraItems?.(attachments.filter(isImage).length, (drafts) => {
              choose(drafts);
              closeMenu();
            })}
          </View>
        </>
      )}
    </View>
  );
}

type FieldState = {
  draft: string;
  changeDraft: (text: string) => void;
  /** The user may type, and the stored text is there. */
  editable: boolean;
  draftEditing: boolean;
  isLeaving: boolean;
  inputLayout: ChatTextInputProps["inputLayout"];
};

/** The props of the text field, including its placeholder. */
function useFieldProps(props: ChatComposerProps, state: FieldState): ChatTextInputProps {
  const { draft, changeDraft, editable, draftEditing, isLeaving, inputLayout } = state;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const surface = useChatSurface();
  const { appearance } = usePresentationEnvironment();
  const disabledPlaceholder = editable ? undefined : props.disabledPlaceholder;
  const unavailable = t(props.activeUserId ? "chat.unavailable" : "chat.signInFirst");
  return {
    inputRef: props.inputRef,
    value: draft,
    onFocus: props.onInputFocus,
    onBlur: props.onInputBlur,
    onChangeText(text: unknown) {
      // A skin that draws the field can pass on anything. Once stored, it could break the conversation for good.
      if (typeof text === "string" && text.length <= MOST_TYPED) changeDraft(text);
    },
    editable,
    accessibilityState: { disabled: !editable },
    placeholder: disabledPlaceholder ?? props.placeholder ?? (draftEditing ? undefined : unavailable),
    brandPlaceholder: draftEditing && !disabledPlaceholder && !props.placeholder ? "text" : undefined,
    placeholderTextColor: editable && surface.enabled ? colors.ink : colors.muted,
    inputLayout,
    // A returned text can make the draft longer than the limit. Android's text field would then cut it off without
    // notice.
    maxLength: Math.max(MAX_LENGTH, draft.length),
    style: [
      chatComposerInputStyle,
      { fontFamily: appearance.text.body.fontFamily, color: editable && !isLeaving ? colors.ink : colors.secondary },
    ],
  };
}

type SubmitState = {
  draft: string;
  canSendDraft: boolean;
  sending: boolean;
  send: () => Promise<void>;
  t: (key: string) => string;
};

/** What the submit button does: stop the running reply, send, or run the page's action for an empty composer. */
function submitAction(
  props: ChatComposerProps,
  { draft, canSendDraft, sending, send, t }: SubmitState,
): ComposerSubmit {
  const emptyAction = draft.trim() ? undefined : props.emptyAction;
  const state = { enabled: canSendDraft, emptyAction: Boolean(emptyAction), stopping: false };
  if (props.showStopReply || props.stopPending) {
    const canStop = props.canStopReply && !props.stopPending;
    const onPress = () => void (canStop && props.stopReply?.());
    return { ...state, stopping: true, label: t("chat.stopReply"), disabled: !canStop, onPress };
  }
  if (emptyAction) return { ...state, ...emptyAction, disabled: !props.canSend || sending };
  return { ...state, label: t("chat.sendMessage"), disabled: !canSendDraft, onPress: () => void send() };
}

/**
 * Sending turns the button into a stop button while the finger is still there. Ignores the second tap of a double tap,
 * so that it doesn't stop the reply.
 */
function useWithoutSecondTap() {
  const last = useRef({ label: "", at: 0, touches: 0 });
  return (submit: ComposerSubmit): ComposerSubmit => ({
    ...submit,
    onPress() {
      const press = { label: submit.label, at: systemClock.now(), touches: touchCount() };
      const { label, at, touches } = last.current;
      // If the user has touched something else in between, the second press is intended.
      const isSecondTap = press.label !== label && press.at - at < DOUBLE_TAP_MS && press.touches - touches < 2;
      if (isSecondTap) return;
      last.current = press;
      submit.onPress?.();
    },
  });
}

/** Loads the stored drafts, and puts the text of a failed message back into the draft. */
function useRestoredDraft({ draftKey, failedDraft, onFailedDraftConsumed }: ChatComposerProps): void {
  const ready = useChatDraftStore((state) => state.ready);
  useEffect(() => void useChatDraftStore.getState().hydrate(), []);
  useEffect(() => {
    // Before the stored draft has loaded, the returned text would replace it instead of being added.
    if (!ready || !failedDraft) return;
    useChatDraftStore.getState().restoreDraft(draftKey, failedDraft);
    onFailedDraftConsumed?.();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- a new callback doesn't bring a new text
  }, [ready, draftKey, failedDraft]);
}

const styles = StyleSheet.create({
  raised: { zIndex: 30 },
  alert: {
    paddingHorizontal: 20,
    paddingTop: 8,
    textAlign: "center",
    fontSize: 12,
    lineHeight: 17,
  },
  menu: {
    position: "absolute",
    left: 0,
    right: 0,
    height: MENU_HEIGHT,
    zIndex: 30,
    paddingHorizontal: 16,
    justifyContent: "flex-end",
  },
});
