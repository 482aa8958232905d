import {
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  type ComponentProps,
  type ReactNode,
} from "react";
import { StyleSheet, useWindowDimensions, View, type HostInstance } from "react-native";
import Animated, {
  useAnimatedReaction,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  type DerivedValue,
} from "react-native-reanimated";
import { useKeyboardPosition } from "@/platform/keyboardMotion";
import { useInsets, useScreenFocused } from "@/slots/seam";
import { KeyboardLayoutOwnership } from "@/ui/keyboard";
import { ChatKeyboardContext } from "../viewport/chatKeyboardContext";
import { chatKeyboardGeometry, keyboardLift } from "./chatKeyboardGeometry";

type ChatKeyboardLayoutProps = Omit<ComponentProps<typeof View>, "ref"> & {
  composer: ReactNode;
  /** A panel below the composer, which the keyboard covers when it opens. */
  accessory?: ReactNode;
  /** False lets the surrounding layout handle the keyboard. */
  active?: boolean;
};

/** The body of a conversation. Messages fill it, and the composer at its lower edge moves with the keyboard. */
export function ChatKeyboardLayout(props: ChatKeyboardLayoutProps) {
  const { children, composer, accessory, active = true, style, onLayout, ...view } = props;
  const { root, bottomOffset, measure } = useBottomOffset();
  const keyboard = useKeyboardPosition();
  const composerHeight = useSharedValue(0);
  const panelHeight = useSharedValue(0);
  const ready = useSharedValue(false);

  const progress = useDerivedValue(() => Math.min(Math.max(keyboard.progress.value, 0), 1));
  const height = useDerivedValue(() => Math.min(keyboard.offset.value, 0));
  const geometry = useDerivedValue(() =>
    chatKeyboardGeometry(composerHeight.value, panelHeight.value, height.value, progress.value, bottomOffset),
  );
  const bottomInset = useDerivedValue(() => geometry.value.bottomInset);
  const extraInset = useDerivedValue(() => geometry.value.extraInset);
  useKeyboardOwnership(active, bottomInset);
  const context = useMemo(
    () => ({ bottomInset, extraInset, progress, ready, bottomOffset }),
    [bottomInset, extraInset, progress, ready, bottomOffset],
  );

  const onKeyboard = useAnimatedStyle(() => ({
    transform: [{ translateY: -keyboardLift(height.value, progress.value, bottomOffset) }],
  }));
  const overPanel = useAnimatedStyle(() => ({ transform: [{ translateY: geometry.value.panelTranslation }] }));

  return (
    <ChatKeyboardContext.Provider value={context}>
      <View
        {...view}
        ref={root}
        collapsable={false}
        style={[styles.root, style]}
        onLayout={(event) => {
          measure();
          onLayout?.(event);
        }}
      >
        {children}
        <Animated.View style={[styles.layer, onKeyboard]} pointerEvents="box-none">
          <Animated.View style={overPanel} pointerEvents="box-none">
            <View
              pointerEvents="box-none"
              onLayout={({ nativeEvent }) => {
                composerHeight.value = nativeEvent.layout.height;
                ready.value = true;
              }}
            >
              {composer}
            </View>
            <View onLayout={({ nativeEvent }) => (panelHeight.value = nativeEvent.layout.height)}>{accessory}</View>
          </Animated.View>
        </Animated.View>
      </View>
    </ChatKeyboardContext.Provider>
  );
}

/** While this screen is in front, it handles the keyboard itself, so the surrounding layout must not shrink, too. */
function useKeyboardOwnership(active: boolean, bottomInset: DerivedValue<number>): void {
  const ownership = useContext(KeyboardLayoutOwnership);
  if (!ownership) throw new Error("聊天键盘布局必须位于 KeyboardAvoidingLayout 窗口内");
  const owns = useScreenFocused() && active;
  useLayoutEffect(() => {
    if (!owns) return;
    const release = ownership.acquire();
    return () => {
      release();
      ownership.covered.value = 0;
    };
  }, [ownership, owns]);
  const { covered } = ownership;
  useAnimatedReaction(
    () => (owns ? bottomInset.value : undefined),
    (height) => {
      if (height !== undefined) covered.value = height;
    },
  );
}

/** Distance between the layout's lower edge and the window's. The keyboard covers that part first. */
function useBottomOffset() {
  const root = useRef<HostInstance>(null);
  const { height: windowHeight } = useWindowDimensions();
  const [bottomOffset, setBottomOffset] = useState(useInsets().bottom);
  const measure = useCallback(() => {
    root.current?.measureInWindow((_x, y, _width, height) => {
      if (!(height > 0)) return;
      const next = Math.max(0, windowHeight - y - height);
      setBottomOffset((known) => (Math.abs(next - known) < 0.5 ? known : next));
    });
  }, [windowHeight]);
  useEffect(measure, [measure]);
  return { root, bottomOffset, measure };
}

const styles = StyleSheet.create({
  root: { flex: 1 },
  layer: { position: "absolute", left: 0, right: 0, bottom: 0, zIndex: 20 },
});
