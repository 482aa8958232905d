import { createContext, useContext, useEffect, type ReactNode } from "react";

/** What an input may add to the composer around it. */
export type ComposerExtras = {
  /** Takes the place of what the round button does. */
  submit?: { label: string; disabled: boolean; onPress: () => void };
  /** Stands above the field. */
  above?: ReactNode;
};

export const ComposerExtrasContext = createContext<(extras: ComposerExtras) => void>(() => undefined);

/** Give the same record until something changes. */
export function useComposerExtras(extras: ComposerExtras): void {
  const setExtras = useContext(ComposerExtrasContext);
  useEffect(() => {
    setExtras(extras);
    return () => setExtras({});
  }, [setExtras, extras]);
}
