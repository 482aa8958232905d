import type { Translate } from "@/core/i18n";

/** The name of a model as lines with little room show it. */
export const modelDisplayName = (name: string, _t: Translate) => name;
