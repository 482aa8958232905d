import { useEffect, useRef, useState, type RefObject } from "react";
import type { NativeTouchEvent, ViewProps } from "react-native";
import { systemClock, type Timer } from "@/platform/clock";
import { fingerEvents } from "@/ui/touch/fingerEvents";

/** The longest time that a tap lasts, and the longest pause before the second tap of a double tap. */
const TAP_MS = 300;
const HOLD_MS = 500;
/** A finger that moves further than this neither taps nor holds. */
const MOVEMENT = 10;

type TapHandlers = {
  onDoubleTap?: () => void;
  /** Runs once no second tap can follow. */
  onTap?: () => void;
  onHold?: () => void;
  /** Called with true after a first tap, and with false once no second tap can follow. */
  onTapped?: (isTapped: boolean) => void;
};

/** Returns the props by which a view recognizes taps, double taps and long presses. */
export function useTaps(handlers: TapHandlers): ViewProps {
  const latest = useRef(handlers);
  useEffect(() => {
    latest.current = handlers;
  });
  const [{ events, forget }] = useState(() => createTaps(latest));
  useEffect(() => forget, [forget]);
  return handlers.onDoubleTap || handlers.onTap || handlers.onHold ? events : {};
}

function createTaps(latest: RefObject<TapHandlers>) {
  let finger: NativeTouchEvent | undefined;
  let isTapped = false;
  let timer: Timer | undefined;

  function after(milliseconds: number, handler: "onHold" | "onTap") {
    timer = systemClock.setTimeout(() => {
      forget();
      latest.current[handler]?.();
    }, milliseconds);
  }

  function setTapped(next: boolean) {
    if (next !== isTapped) latest.current.onTapped?.(next);
    isTapped = next;
  }

  function forget() {
    systemClock.clearTimeout(timer);
    finger = undefined;
    setTapped(false);
  }

  const hasMoved = (from: NativeTouchEvent, to: NativeTouchEvent) =>
    Math.hypot(to.pageX - from.pageX, to.pageY - from.pageY) > MOVEMENT;

  const events = fingerEvents({
    down({ nativeEvent }) {
      if (nativeEvent.touches.length > 1) return forget();
      systemClock.clearTimeout(timer);
      finger = nativeEvent;
      after(HOLD_MS, "onHold");
    },
    move({ nativeEvent }) {
      if (finger && hasMoved(finger, nativeEvent)) forget();
    },
    up({ nativeEvent }) {
      const from = finger;
      const isSecond = isTapped;
      const isTap = from && nativeEvent.timestamp - from.timestamp <= TAP_MS && !hasMoved(from, nativeEvent);
      const { onDoubleTap, onTap } = latest.current;
      if (isTap && onDoubleTap && !isSecond) {
        systemClock.clearTimeout(timer);
        setTapped(true);
        return after(TAP_MS, "onTap");
      }
      forget();
      if (isTap) (onDoubleTap ?? onTap)?.();
    },
    cancel: forget,
  });
  return { events, forget };
}
