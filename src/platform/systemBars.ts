import { requireNativeModule } from "expo";
import { useEffect, useState } from "react";
import { StatusBar } from "react-native";
import { appState } from "./appState";

type Backdrop = { scheme: "light" | "dark" };

const navigationBar = requireNativeModule<{ setStyle: (style: "light" | "dark") => Promise<void> }>(
  "ExpoNavigationBar",
);

/** The colour schemes behind the bars, the newest last. */
const backdrops: Backdrop[] = [];
let isTelling = false;

/** Runs once for all changes that happen at the same time, as when one page replaces another. */
function tellSystem(): void {
  if (isTelling) return;
  isTelling = true;
  queueMicrotask(() => {
    isTelling = false;
    const top = backdrops.at(-1);
    if (!top) return;
    const style = top.scheme === "dark" ? "light" : "dark";
    StatusBar.setBarStyle(`${style}-content`);
    // Not the library's own function: it skips a style that it has already set, but a new Android window starts with
    // white buttons again.
    navigationBar.setStyle(style).catch(() => undefined);
  });
}

// A new window ignores the style until it is in front.
appState.subscribe((isActive) => isActive && tellSystem());

/** Keeps the system's status icons and navigation buttons readable on this colour scheme. The newest counts. */
export function SystemBars({ scheme }: Backdrop): null {
  const [backdrop] = useState<Backdrop>(() => ({ scheme }));
  useEffect(() => {
    backdrops.push(backdrop);
    return () => {
      backdrops.splice(backdrops.indexOf(backdrop), 1);
      tellSystem();
    };
  }, [backdrop]);
  useEffect(() => {
    Object.assign(backdrop, { scheme });
    tellSystem();
  }, [backdrop, scheme]);
  return null;
}
