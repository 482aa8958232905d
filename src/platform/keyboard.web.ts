import type { HostInstance } from "react-native";
import { dismissKeyboard as hideScriptedKeyboard, scriptedKeyboard } from "./keyboard.scripted";
import type { WindowFrame } from "./keyboard.types";

export * from "./keyboard.scripted";

let focusCount = 0;
let focused: Element | null = null;

const frameOf = (element: Element): WindowFrame => {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x, y, width, height };
};

// The scripted keyboard writes to whatever the browser has focused.
document.addEventListener("focusin", ({ target }) => {
  if (!(target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement)) return;
  focused = target;
  const { x: absoluteX, y: absoluteY, width, height } = frameOf(target);
  scriptedKeyboard.focus({ target: ++focusCount, layout: { absoluteX, absoluteY, width, height } });
});
document.addEventListener("focusout", () => {
  focused = null;
  scriptedKeyboard.focus(null);
});

/** Takes the focus away as well, as on the phone, also from a field that is only just getting it. */
export function dismissKeyboard(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  hideScriptedKeyboard();
}

export async function measureInWindow(view: HostInstance | number | null): Promise<WindowFrame | undefined> {
  const element = typeof view === "number" ? view === focusCount && focused : (view as unknown as Element | null);
  return element ? frameOf(element) : undefined;
}
