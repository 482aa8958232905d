import type { HostInstance } from "react-native";

// The browser's layout events come after the paint, and not at all for rows that merely move. So the viewport measures
// all drawn rows again whenever the content's size changes.
export const rowLayoutProps = () => ({});

export function measureRow(row: HostInstance): { y: number; height: number } {
  const element = row as unknown as HTMLElement;
  const { top, height } = element.getBoundingClientRect();
  return { y: top - (element.parentElement?.getBoundingClientRect().top ?? 0), height };
}
