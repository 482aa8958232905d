import type { ReactNode } from "react";

// Utility classes have no effect in Node tests: the bundler compiles them.
export const ScopedVariables = ({ children }: { variables: object; children?: ReactNode }) => children;
export const Uniwind = { setTheme: (_theme: string) => {} };
