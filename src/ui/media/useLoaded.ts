import { useEffect, useRef, useState } from "react";

/**
 * What `load` gives for a key; undefined until then, and always for "". What still comes for an earlier key is dropped.
 * `load` never fails: a failure is an answer too.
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
