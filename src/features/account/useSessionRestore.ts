import { useEffect, useRef } from "react";
import { useAppNavigation } from "@/session/appNavigation";
import { useAppStore } from "@/session/store";

/** Restores the stored session on pages outside the shell, since a link may open one of them first. */
export function useSessionRestore(): void {
  const authPhase = useAppStore((state) => state.authPhase);
  const { bootstrapAuth } = useAppNavigation();
  const restoring = useRef(false);
  useEffect(() => {
    if (authPhase !== "checking_session" || restoring.current) return;
    restoring.current = true;
    void bootstrapAuth();
  }, [authPhase, bootstrapAuth]);
}
