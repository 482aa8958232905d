import { useEffect, useState } from "react";

/**
 * A setting kept on this device; undefined until it has been read. `restore` must never fail and must always be the
 * same function. The returned setter only changes what is shown: the caller stores the new value.
 */
export function useStoredSetting<Value>(restore: () => Promise<Value>) {
  const [value, setValue] = useState<Value>();
  useEffect(() => {
    // A choice made while the stored one was being read is the newer of the two.
    void restore().then((stored) => setValue((chosen) => chosen ?? stored));
  }, [restore]);
  return [value, setValue] as const;
}
