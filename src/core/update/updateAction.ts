import { createContext } from "react";

/** Restarts into the newest update that is chosen. Undefined where no update gate stands around the screen. */
export const AppUpdateActionContext = createContext<(() => void) | undefined>(undefined);
