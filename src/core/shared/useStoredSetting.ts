import { useEffect, useState } from "react";

/**
 * A choice that is kept on this device: undefined until it has been read. `restore` never fails, and stays the same
 * function. The second part only shows a new choice; storing it is the caller's.
 */
export function useStoredSetting<Value>(restore: () => Promise<Value>) {
  const [value, setValue] = useState<Value>();
  useEffect(() => {
    // A choice made while the stored one was being read is the newer of the two.
    void restore().then((stored) => setValue((chosen) => chosen ?? stored));
  }, [restore]);
  return [value, setValue] as const;
}
