import { createContext, useContext, useEffect, useState } from "react";
import { create } from "zustand";

const useOpenWindows = create(() => ({ windows: 0, notices: 0, drawers: 0 }));

/** Set around what opens by itself. It doesn't count as a window, or it would close itself. */
export const NoticeContext = createContext(false);

function useCounted(kind: "windows" | "notices" | "drawers", isOpen: boolean): void {
  useEffect(() => {
    if (!isOpen) return;
    const count = (change: number) => useOpenWindows.setState((open) => ({ ...open, [kind]: open[kind] + change }));
    count(1);
    return () => count(-1);
  }, [isOpen, kind]);
}

export const useCountedWindow = (isOpen: boolean): void =>
  useCounted(useContext(NoticeContext) ? "notices" : "windows", isOpen);

/** A drawer belongs to its page: what lies over pages can be seen over it, too. */
export const useCountedDrawer = (isOpen: boolean): void => useCounted("drawers", isOpen);

/** Whether the user has a sheet, a dialog, a picture or a drawer open, which nothing may cover by itself. */
export const useHasOpenWindow = (): boolean => useOpenWindows(({ windows, drawers }) => windows + drawers > 0);

/** Whether anything covers the pages: what is drawn on them can't be seen. */
export const usePagesCovered = (): boolean => useOpenWindows(({ windows, notices }) => windows + notices > 0);

/** When something may show that opens by itself. */
export type NoticeTime = {
  mayOpen: boolean;
  /** What keeps it from opening, such as a new message, doesn't take it from under its reader's finger. */
  mayStay: boolean;
};

/** Whether a notice shows: once open, it stays until its reader has closed it or is somewhere else. */
export function useNoticeOpen(isNews: boolean, { mayOpen, mayStay }: NoticeTime): boolean {
  const [wasOpen, setOpen] = useState(false);
  const isOpen = isNews && mayStay && (mayOpen || wasOpen);
  if (isOpen !== wasOpen) setOpen(isOpen);
  return isOpen;
}
