import { useEffect, useRef, useState } from "react";

/**
 * The result of `load` for this key; undefined until it is there, and always for "". Results for earlier keys are
 * dropped. `load` must not reject: it returns a failure as its result.
 */
export function useLoaded<Value>(key: string, load: (left: AbortSignal) => Promise<Value>): Value | undefined {
  const [loaded, setLoaded] = useState<{ key: string; value: Value }>();
  const latest = useRef(load);
  useEffect(() => {
    latest.current = load;
  });
  useEffect(() => {
    if (!key) return;
    const leaving = new AbortController();
    void latest.current(leaving.signal).then((value) => {
      if (!leaving.signal.aborted) setLoaded({ key, value });
    });
    return () => leaving.abort();
  }, [key]);
  return loaded?.key === key ? loaded.value : undefined;
}
