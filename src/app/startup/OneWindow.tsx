import { useEffect, useState, type ReactNode } from "react";
import { create } from "zustand";

const useOpen = create<{ window?: object }>(() => ({}));

/**
 * When Android creates a new window for the app, it opens it before it closes the old one. The app starts in the new
 * window only once the old one is gone: closing that one would still end what both use, such as the connection.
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
