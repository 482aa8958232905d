import { useEffect, useState, type ReactNode } from "react";
import { create } from "zustand";

const useOpen = create<{ window?: object }>(() => ({}));

/**
 * When Android builds the app's window anew, it opens the new one before it ends the old. The app goes over once the old
 * one is gone: it would still end what both need, as the connection.
 */
export function OneWindow({ children }: { children: ReactNode }) {
  const [self] = useState(() => ({}));
  const isOpen = useOpen(({ window }) => !window || window === self);
  useEffect(() => {
    if (!isOpen) return;
    useOpen.setState({ window: self });
    return () => useOpen.setState({ window: undefined });
  }, [isOpen, self]);
  return isOpen && children;
}
