import { createContext, useContext, useEffect, useState, type ComponentType, type ReactNode } from "react";
import { useWindowDimensions, View, type GestureResponderEvent, type ViewStyle } from "react-native";
import { useTranslation } from "@/core/i18n";
import { appState } from "@/platform/appState";
import { useTheme } from "@/slots/theme";
import { MAX_FONT_SCALE, Text, type TextProps } from "@/ui/kit";
import { MessageSelectionContext } from "./contexts";
import { messageSelectionDocument, type MessageSelectionRun } from "./messageSelectionDocument";
import { useMessagePressFeedback } from "./MessageSelectionScope";
import { NativeMessageSelection, type NativeMessageSelectionProps } from "./NativeMessageSelection";
import { beginMessageSelection, protectMessageSelectionTouch, releaseMessageSelection } from "./register";

/** An additional entry in the menu of a text selection. */
export type MessageSelectionAction = { label: string; onPress: () => void };

type SelectableMessageTextProps = TextProps & { selectionActions?: MessageSelectionAction[] };

/** Starts the selection of the surrounding text. */
const BeginSelectionContext = createContext<(() => void) | undefined>(undefined);

/** A text that can be selected by a long press. Nested texts are selected with it, but handle their own presses. */
export function SelectableMessageText({ selectionActions = [], ...props }: SelectableMessageTextProps) {
  const beginAround = useContext(BeginSelectionContext);
  const { selectable } = useContext(MessageSelectionContext);
  const { press, release } = useMessagePressFeedback();
  const { onPress, onPressIn, onPressOut } = props;
  const text: TextProps = {
    ...props,
    // React Native would make a link of every text that can be pressed, and screen readers would say so.
    accessibilityRole: props.accessibilityRole ?? (onPress && "none"),
    suppressHighlighting: true,
    onPressIn: (event) => {
      press();
      onPressIn?.(event);
    },
    onPressOut: (event) => {
      release();
      onPressOut?.(event);
    },
    onPress:
      onPress &&
      ((event) => {
        release();
        onPress(event);
      }),
  };
  if (beginAround) return <Text {...text} selectable={false} onLongPress={onPress && beginAround} />;
  if (!NativeMessageSelection) {
    // With an empty handler, the long press that selects text doesn't also count as a press.
    return <Text {...text} selectable={selectable} onLongPress={onPress && (() => {})} />;
  }
  return (
    <TextWithSelection
      text={text}
      selectionActions={selectionActions}
      release={release}
      Selection={NativeMessageSelection}
    />
  );
}

type TextWithSelectionProps = {
  text: TextProps;
  selectionActions: MessageSelectionAction[];
  release: () => void;
  Selection: ComponentType<NativeMessageSelectionProps>;
};

function TextWithSelection({ text, selectionActions, release, Selection }: TextWithSelectionProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { width, fontScale } = useWindowDimensions();
  const { change } = useContext(MessageSelectionContext);
  // A copy of the text at the start of the selection, because the message may still be growing.
  const [selection, setSelection] = useState<{ children: ReactNode; runs: MessageSelectionRun[] }>();
  const [dismiss] = useState(() => () => setSelection(undefined));
  const isOpen = selection !== undefined;

  useEffect(() => {
    if (!isOpen) return;
    change?.(true);
    const stopListening = appState.subscribe((isActive) => {
      if (!isActive) dismiss();
    });
    return () => {
      stopListening();
      releaseMessageSelection(dismiss);
      change?.(false);
    };
  }, [isOpen, change, dismiss]);
  // When the window or font size changes, the text is laid out again and the selection would no longer match.
  useEffect(() => dismiss(), [dismiss, width, fontScale]);

  const begin = () => {
    release();
    beginMessageSelection(dismiss);
    const largest = Math.max(1, text.maxFontSizeMultiplier || MAX_FONT_SCALE);
    const scale = text.allowFontScaling === false ? 1 : Math.min(fontScale, largest);
    const runs = messageSelectionDocument(text.children, [{ color: colors.ink }, text.style], scale);
    setSelection({ children: text.children, runs });
  };
  const protect = (event: GestureResponderEvent) => protectMessageSelectionTouch(dismiss, event);

  return (
    <View
      style={wrapper}
      onStartShouldSetResponder={() => false}
      onResponderTerminationRequest={() => true}
      onTouchStart={isOpen ? protect : undefined}
      onTouchCancel={release}
    >
      <BeginSelectionContext.Provider value={begin}>
        <Text
          {...text}
          selectable={false}
          onLongPress={begin}
          style={[text.style, isOpen && { opacity: 0 }]}
          aria-hidden={isOpen}
          importantForAccessibility={isOpen ? "no-hide-descendants" : "auto"}
        >
          {selection ? selection.children : text.children}
        </Text>
      </BeginSelectionContext.Provider>
      {selection && (
        <Selection
          style={{ position: "absolute", top: -INSET, right: -INSET, bottom: -INSET, left: -INSET }}
          selectionInset={INSET}
          runs={selection.runs}
          selectionColor={`#30${colors.secondary.slice(1)}`}
          copyLabel={t("common.copy")}
          actions={selectionActions.map(({ label }) => ({ id: label, label }))}
          onDismiss={dismiss}
          onAction={({ nativeEvent }) => {
            dismiss();
            selectionActions.find(({ label }) => label === nativeEvent.id)?.onPress();
          }}
        />
      )}
    </View>
  );
}

const INSET = 20;

const wrapper: ViewStyle = { flexShrink: 1, maxWidth: "100%", alignSelf: "flex-start" };
