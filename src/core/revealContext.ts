import { createContext } from "react";

/** False while the start-up cover or the update page hides the app. Opening animations wait until it is true. */
export const BusinessRevealContext = createContext(true);
