import { useCallback, useEffect, useMemo, useRef, useState } from "react";
import { dismissKeyboard } from "@/platform/keyboard";
import type { ChatTextInputHandle } from "@/ui/input";
import { useBackButton } from "@/ui/page/useBackButton";
import { guardLastTouch } from "@/ui/touch/TouchGuard";

type PhonePanel = "none" | "images" | "stickers";

/**
 * What stands below a phone conversation: the keyboard or one of the panels, never both. Scrolling, other pages and
 * recording put both away.
 */
export function usePhonePanels(isShown: boolean) {
  const [panel, setPanel] = useState<PhonePanel>("none");
  const [inputFocused, setInputFocused] = useState(false);
  const inputRef = useRef<ChatTextInputHandle>(null);

  const closePanel = useCallback(() => setPanel("none"), []);
  useBackButton(closePanel, panel !== "none");
  const putAway = useCallback(() => {
    inputRef.current?.blur();
    dismissKeyboard();
    setPanel("none");
  }, []);
  const open = useCallback((next: PhonePanel) => {
    inputRef.current?.blur();
    dismissKeyboard();
    setPanel(next);
  }, []);
  const onInputFocus = useCallback(() => {
    setPanel("none");
    setInputFocused(true);
  }, []);
  const onInputBlur = useCallback(() => setInputFocused(false), []);

  useEffect(() => {
    if (isShown) return;
    inputRef.current?.blur();
    setPanel("none");
    setInputFocused(false);
  }, [isShown]);

  return useMemo(
    () => ({
      panel,
      inputFocused,
      inputRef,
      closePanel,
      putAway,
      onInputFocus,
      onInputBlur,
      toggleImages() {
        guardLastTouch();
        open(panel === "images" ? "none" : "images");
      },
      toggleStickers() {
        guardLastTouch();
        if (panel !== "stickers") return open("stickers");
        setPanel("none");
        inputRef.current?.focus();
      },
    }),
    [panel, inputFocused, closePanel, putAway, onInputFocus, onInputBlur, open],
  );
}

export type PhonePanels = ReturnType<typeof usePhonePanels>;
