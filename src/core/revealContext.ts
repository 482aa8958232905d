import { createContext } from "react";

/** Whether the app has been revealed: what wants to be seen from its first frame waits for it. */
export const BusinessRevealContext = createContext(true);
