import { createContext, useContext, useEffect, useState } from "react";
import { create } from "zustand";

const useOpenWindows = create(() => ({ windows: 0, notices: 0, drawers: 0 }));

/**
 * True around windows that the app opens by itself. They don't count as open windows: otherwise they would close
 * themselves.
 */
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

/** Counted separately: a drawer belongs to its page, so whatever covers pages is also visible above a drawer. */
export const useCountedDrawer = (isOpen: boolean): void => useCounted("drawers", isOpen);

/** Whether the user has a sheet, a dialog, a picture or a drawer open, which nothing may cover by itself. */
export const useHasOpenWindow = (): boolean => useOpenWindows(({ windows, drawers }) => windows + drawers > 0);

/** Whether anything covers the pages: what is drawn on them can't be seen. */
export const usePagesCovered = (): boolean => useOpenWindows(({ windows, notices }) => windows + notices > 0);

/** When the app may show a notice that opens by itself. */
export type NoticeTime = {
  mayOpen: boolean;
  /**
   * Separate from `mayOpen`: what keeps a notice from opening, such as a new message, doesn't close one that the user
   * is reading.
   */
  mayStay: boolean;
};

/** Whether a notice is open. Once open, it stays until the user closes it or goes somewhere else. */
export function useNoticeOpen(isNews: boolean, { mayOpen, mayStay }: NoticeTime): boolean {
  const [wasOpen, setOpen] = useState(false);
  const isOpen = isNews && mayStay && (mayOpen || wasOpen);
  if (isOpen !== wasOpen) setOpen(isOpen);
  return isOpen;
}
