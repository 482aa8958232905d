import { useEffect, useRef, useState } from "react";
import type { GestureResponderEvent } from "react-native";
import { systemClock, type Timer } from "@/platform/clock";

const HOLD_MS = 250;
/** So far up the finger gives the recording up. */
const GIVE_UP_DISTANCE = 70;

type HoldActions = {
  start: () => void;
  finish: () => void;
  cancel: () => void;
  /** A short press: the user wants to write. */
  setInputEditing: (editing: boolean) => void;
};

/** The empty field is also the button to talk: it records while it is held. */
export function useHoldToTalk(canStart: boolean, { start, finish, cancel, setInputEditing }: HoldActions) {
  const [held, setHeld] = useState(false);
  const [givesUp, setGivesUp] = useState(false);
  const holdClaimed = useRef(false);
  const beganAt = useRef(0);
  const timer = useRef<Timer>(undefined);
  // A press that began just before talking became impossible mustn't turn into a hold: nothing would end it.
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
