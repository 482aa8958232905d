import { useEffect, useRef, useState } from "react";
import type { GestureResponderEvent } from "react-native";
import { systemClock, type Timer } from "@/platform/clock";

const HOLD_MS = 250;
/** Moving the finger up by this distance discards the recording. */
const GIVE_UP_DISTANCE = 70;

type HoldActions = {
  start: () => void;
  finish: () => void;
  cancel: () => void;
  /** Called for a short press, which means that the user wants to type. */
  setInputEditing: (editing: boolean) => void;
};

/** Makes the empty text field a talk button: it records while it is being held. */
export function useHoldToTalk(canStart: boolean, { start, finish, cancel, setInputEditing }: HoldActions) {
  const [held, setHeld] = useState(false);
  const [givesUp, setGivesUp] = useState(false);
  const holdClaimed = useRef(false);
  const beganAt = useRef(0);
  const timer = useRef<Timer>(undefined);
  // If recording becomes impossible right after a press has begun, the press must not start a recording, because
  // nothing would end it.
  useEffect(() => () => systemClock.clearTimeout(timer.current), [canStart]);

  const isAway = (event: GestureResponderEvent) => beganAt.current - event.nativeEvent.pageY > GIVE_UP_DISTANCE;
  const end = (action: () => void) => {
    systemClock.clearTimeout(timer.current);
    setHeld(false);
    setGivesUp(false);
    holdClaimed.current = false;
    action();
  };
  const handlers = {
    onStartShouldSetResponder: () => true,
    // The list behind must not take over a finger that is talking.
    onResponderTerminationRequest: () => !holdClaimed.current,
    onResponderGrant: (event: GestureResponderEvent) => {
      beganAt.current = event.nativeEvent.pageY;
      timer.current = systemClock.setTimeout(() => {
        holdClaimed.current = true;
        setHeld(true);
        start();
      }, HOLD_MS);
    },
    onResponderMove: (event: GestureResponderEvent) => setGivesUp(holdClaimed.current && isAway(event)),
    onResponderRelease: (event: GestureResponderEvent) => {
      if (!holdClaimed.current) end(() => setInputEditing(true));
      else end(isAway(event) ? cancel : finish);
    },
    onResponderTerminate: () => end(holdClaimed.current ? cancel : () => undefined),
  };
  return { handlers, held, givesUp };
}
