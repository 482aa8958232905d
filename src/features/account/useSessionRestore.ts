import { useEffect, useRef } from "react";
import { useAppNavigation } from "@/session/appNavigation";
import { useAppStore } from "@/session/store";

/** Pages outside the shell may be the app's first: then they restore the stored session themselves. */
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
