import type { Translate } from "@/core/i18n";
import { isPresetSkin, presetKey } from "./assets/presets";

/** Presets have a name in the user's language where the app knows one. */
export const skinName = (t: Translate, { id, name }: { id: string; name: string }): string =>
  isPresetSkin(id) ? t(`skinStudio.presetNames.${presetKey(id)}`, { defaultValue: name }) : name;
