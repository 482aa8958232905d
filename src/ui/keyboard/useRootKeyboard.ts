/*
 * Holds the root's keyboard state in one shared value and feeds it from three sides: keyboard
 * events, layouts of the root, and effects that catch up with a keyboard that moved unnoticed.
 * Each source replaces the value on the UI thread with the next state computed from the current
 * one. While a conversation owns the keyboard the events are ignored, so the state goes stale and
 * is rebuilt when ownership ends.
 */
import { useCallback, useLayoutEffect } from "react";
import type { LayoutChangeEvent } from "react-native";
import { useSharedValue } from "react-native-reanimated";
import { scheduleOnUI } from "react-native-worklets";
import { useKeyboardHandlers, useKeyboardPosition } from "@/platform/keyboardMotion";
import { closedRootKeyboard, keyboardEnded, keyboardStarted, laidOut, synchronised, takenOver } from "./rootKeyboard";
import { useUIThreadLog } from "./useUIThreadLog";

export type RootKeyboardProps = { instanceId: number; screenHeight: number; chatOwnsKeyboard: boolean };

/** Follows the keyboard for the root layout. */
export function useRootKeyboard({ instanceId, screenHeight, chatOwnsKeyboard }: RootKeyboardProps) {
  const { offset, progress } = useKeyboardPosition();
  const root = useSharedValue(closedRootKeyboard);
  const log = useUIThreadLog(instanceId);

  useKeyboardHandlers(
    {
      onStart(event) {
        "worklet";
        if (chatOwnsKeyboard) return;
        const previous = root.value;
        root.value = keyboardStarted(previous, event.height);
        log("ime_start", {
          progress: event.progress,
          height: event.height,
          duration: event.duration,
          target: event.target,
          previousClosed: previous.closed,
          previousFrameHeight: previous.frame.height,
          previousKeyboardHeight: previous.openedHeight,
          nextClosed: root.value.closed,
          nextFrameHeight: root.value.frame.height,
          nextKeyboardHeight: root.value.openedHeight,
        });
      },
      onEnd(event) {
        "worklet";
        if (chatOwnsKeyboard) return;
        const previous = root.value;
        // The sign of the offset is dropped because the state counts heights upwards from 0. The
        // larger of the event's height and the offset is then kept.
        root.value = keyboardEnded(previous, event.height, Math.abs(offset.value));
        log("ime_end", {
          progress: event.progress,
          height: event.height,
          duration: event.duration,
          target: event.target,
          previousClosed: previous.closed,
          previousFrameHeight: previous.frame.height,
          nextClosed: root.value.closed,
          nextFrameHeight: root.value.frame.height,
          nextKeyboardHeight: root.value.openedHeight,
          nextKeyboardHasOpened: !root.value.closed,
          nextKeyboardAnimationSettled: root.value.settled,
        });
      },
    },
    [chatOwnsKeyboard],
  );

  // Runs on mount too, so a root that appears over an open keyboard of 300 makes room for it
  // without waiting for an event.
  useLayoutEffect(() => {
    scheduleOnUI(() => {
      "worklet";
      root.value = synchronised(root.value, Math.abs(offset.value), progress.value);
    });
  }, [offset, progress, root, screenHeight]);

  useLayoutEffect(() => {
    if (!chatOwnsKeyboard) return;
    // The cleanup is what matters here: it runs when the conversation gives up the keyboard, or
    // when the root unmounts.
    return () =>
      scheduleOnUI(() => {
        "worklet";
        // Else an input could stay hidden until the keyboard moves again.
        root.value = takenOver(root.value, Math.abs(offset.value), progress.value);
      });
  }, [chatOwnsKeyboard, offset, progress, root]);

  // Each layout raises the revision, even at an unchanged height, and so outdates measurements
  // under way. The screen height limits what may be remembered as the closed frame.
  const onLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => {
      const { x, y, width, height } = nativeEvent.layout;
      scheduleOnUI(() => {
        "worklet";
        root.value = laidOut(root.value, { x, y, width, height }, screenHeight);
      });
    },
    [root, screenHeight],
  );

  return { root, onLayout };
}
