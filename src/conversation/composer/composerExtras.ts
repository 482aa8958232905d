import { createContext, useContext, useEffect, type ReactNode } from "react";

/** What an input can change in the composer around it. */
export type ComposerExtras = {
  /** Replaces the action of the submit button. */
  submit?: { label: string; disabled: boolean; onPress: () => void };
  /** Stands above the field. */
  above?: ReactNode;
};

export const ComposerExtrasContext = createContext<(extras: ComposerExtras) => void>(() => undefined);

/** `extras` must be memoized: a new object redraws the composer. */
export function useComposerExtras(extras: ComposerExtras): void {
  const setExtras = useContext(ComposerExtrasContext);
  useEffect(() => {
    setExtras(extras);
    return () => setExtras({});
  }, [setExtras, extras]);
}
