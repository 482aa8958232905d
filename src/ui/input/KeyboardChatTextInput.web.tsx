import { useEffect, useImperativeHandle, useLayoutEffect, useRef } from "react";
import { TextInput, type TextInputProps } from "@/slots/theme/Text";
import type { KeyboardChatTextInputProps } from "./KeyboardChatTextInput";

export type { ChatTextInputHandle, KeyboardChatTextInputProps } from "./KeyboardChatTextInput";

/**
 * In browsers, a field of a fixed height doesn't report that its text has become lower than the field. A hidden copy
 * without a fixed height does.
 */
export function KeyboardChatTextInput({ ref, onContentSizeChange, style, ...field }: KeyboardChatTextInputProps) {
  const input = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
  }));

  // As on a phone, a user who comes back to a text goes on writing at its end.
  useLayoutEffect(() => {
    const end = input.current?.value.length ?? 0;
    input.current?.setSelectionRange(end, end);
  }, []);

  // On Android, pressing a button doesn't take the focus from the field, so the user can write the next message at
  // once. This does the same in browsers.
  useEffect(() => {
    const keepFocus = (event: MouseEvent) => {
      const isButton = event.target instanceof Element && event.target.closest("[role=button]");
      if (isButton && document.activeElement === input.current) event.preventDefault();
    };
    document.addEventListener("mousedown", keepFocus);
    return () => document.removeEventListener("mousedown", keepFocus);
  }, []);

  const report = useRef(onContentSizeChange);
  useLayoutEffect(() => {
    report.current = onContentSizeChange;
  });
  useLayoutEffect(() => {
    const node = input.current;
    if (!node) return;
    const measure = () => {
      const contentSize = { width: node.clientWidth, height: textHeight(node) };
      report.current?.({ nativeEvent: { contentSize } } as Parameters<NonNullable<typeof onContentSizeChange>>[0]);
    };
    measure();
    // The same text breaks into other lines in a field of another width.
    let width = node.clientWidth;
    const observer = new ResizeObserver(() => {
      if (node.clientWidth !== width) measure();
      width = node.clientWidth;
    });
    observer.observe(node);
    return () => observer.disconnect();
  }, [field.value]);

  return <TextInput ref={input as unknown as TextInputProps["ref"]} {...field} style={style} />;
}

function textHeight(field: HTMLTextAreaElement): number {
  const copy = field.cloneNode() as HTMLTextAreaElement;
  copy.value = field.value;
  copy.placeholder = "";
  Object.assign(copy.style, {
    position: "absolute",
    visibility: "hidden",
    height: "0",
    width: `${field.offsetWidth}px`,
  });
  field.parentElement?.append(copy);
  const height = copy.scrollHeight;
  copy.remove();
  return height;
}
