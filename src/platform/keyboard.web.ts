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

// The scripted keyboard belongs to the element that has the browser's focus.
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

/** Also removes the focus, as on the phone, even from a field that is just being focused. */
export function dismissKeyboard(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  hideScriptedKeyboard();
}

export async function measureInWindow(view: HostInstance | number | null): Promise<WindowFrame | undefined> {
  const element = typeof view === "number" ? view === focusCount && focused : (view as unknown as Element | null);
  return element ? frameOf(element) : undefined;
}
