import { useUIInteractionLock } from "@ostrel/loom-ui";
import { usePreventRemove } from "expo-router";
import { useEffect, useMemo, useState } from "react";
import { Keyboard, Vibration } from "react-native";
import { useTranslation } from "@/core/i18n";
import { takeBackButton } from "@/platform/backButton";
import { uiRuntime, useScreenFocused } from "@/slots/seam";
import { keepsakeShareReference, type KeepsakeReference, type KeepsakeSource } from "./references";

const MOST_MESSAGES = 10;
const VIBRATION_MS = 25;

/** The messages that the user picks out of a conversation, to share or keep them. */
export interface KeepsakeSelection {
  active: boolean;
  selected: ReadonlySet<string>;
  /** Starts a selection with this message, or adds it to the current one. */
  begin: (id: string) => void;
  toggle: (id: string) => void;
  cancel: () => void;
  /** In the order of the conversation. */
  references: KeepsakeReference[];
  /** Ends the selection and shows a notice about its outcome. */
  complete: (notice: string) => void;
  notice: string;
  dismissNotice: () => void;
  /** Why the last message couldn't be selected. */
  error: string;
}

type Running = { scope: string; ids: string[]; isFull: boolean };

/**
 * `eligible` contains the ids of the messages that can be selected, in the order of the conversation. `scope`
 * identifies the conversation.
 */
export function useKeepsakeSelection(
  scope: string,
  source: KeepsakeSource,
  eligible: readonly string[],
): KeepsakeSelection {
  const { t } = useTranslation();
  const focused = useScreenFocused();
  const [running, setRunning] = useState<Running>();
  const [notice, setNotice] = useState("");
  const eligibleKey = eligible.join("\n");
  const choices = useMemo(() => (eligibleKey ? eligibleKey.split("\n") : []), [eligibleKey]);

  // Removes messages from the selection that have been deleted in the meantime.
  const remaining = running?.ids.filter((id) => choices.includes(id));
  if (running && remaining && remaining.length < running.ids.length) setRunning({ ...running, ids: remaining });

  const active = focused && running?.scope === scope;
  useEffect(
    () => () => {
      setRunning(undefined);
      setNotice("");
    },
    [scope, focused],
  );
  useEffect(() => (active ? takeBackButton(() => setRunning(undefined)) : undefined), [active]);
  usePreventRemove(active, () => setRunning(undefined));
  useUIInteractionLock(uiRuntime, active);

  const error = active && running.isFull ? t("growth.shareMessageLimit", { count: MOST_MESSAGES }) : "";
  return useMemo(() => {
    const ids = active ? running.ids : [];
    const selected = new Set(ids);
    const choose = (next: string[]) => setRunning({ scope, ids: next, isFull: false });
    const refuses = (id: string) => {
      if (!choices.includes(id)) return true;
      const isFull = !selected.has(id) && ids.length >= MOST_MESSAGES;
      if (isFull) setRunning({ scope, ids, isFull });
      return isFull;
    };
    return {
      active,
      selected,
      begin(id) {
        if (refuses(id)) return;
        Keyboard.dismiss();
        if (!active) {
          Vibration.vibrate(VIBRATION_MS);
          setNotice("");
        }
        choose(selected.has(id) ? ids : [...ids, id]);
      },
      toggle(id) {
        if (!refuses(id)) choose(selected.has(id) ? ids.filter((other) => other !== id) : [...ids, id]);
      },
      cancel: () => setRunning(undefined),
      references: choices.flatMap((id) => (selected.has(id) && keepsakeShareReference(source, id)) || []),
      complete(text) {
        setRunning(undefined);
        setNotice(text);
      },
      notice,
      dismissNotice: () => setNotice(""),
      error,
    };
  }, [active, running, choices, scope, source, notice, error]);
}
