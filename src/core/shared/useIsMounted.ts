import { useCallback, useEffect, useRef } from "react";

/** Tells whether the component is still mounted, for asynchronous work that may end later. */
export function useIsMounted(): () => boolean {
  const mounted = useRef(false);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);
  return useCallback(() => mounted.current, []);
}
