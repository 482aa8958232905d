import { requireNativeModule } from "expo";
import { useEffect, useState } from "react";
import { StatusBar } from "react-native";
import { appState } from "./appState";

type Backdrop = { scheme: "light" | "dark" };

const navigationBar = requireNativeModule<{ setStyle: (style: "light" | "dark") => Promise<void> }>(
  "ExpoNavigationBar",
);

/** What lies behind the bars, the newest last. */
const backdrops: Backdrop[] = [];
let isTelling = false;

/** Once for all that a change of pages brings and takes. */
function tellSystem(): void {
  if (isTelling) return;
  isTelling = true;
  queueMicrotask(() => {
    isTelling = false;
    const top = backdrops.at(-1);
    if (!top) return;
    const style = top.scheme === "dark" ? "light" : "dark";
    StatusBar.setBarStyle(`${style}-content`);
    // The library's own call keeps back what it has sent before, also from a new window, whose buttons are white again.
    navigationBar.setStyle(style).catch(() => undefined);
  });
}

// A new window takes nothing before it is in front.
appState.subscribe((isActive) => isActive && tellSystem());

/** While it is there, the system's signs above and its buttons below can be read on this scheme. The newest counts. */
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
