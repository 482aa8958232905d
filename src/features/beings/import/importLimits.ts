import { useClientSettings, type ClientSettings } from "@/core/settings/clientSettings";

const CHAT_IMPORT_DEFAULT_MAX_MB = 20;
const PERSONA_IMPORT_MAX_MB = 20;

const limits = {
  chat: ({ upload }: ClientSettings) => upload.chatImportMaxFileSizeMb || CHAT_IMPORT_DEFAULT_MAX_MB,
  persona: ({ upload }: ClientSettings) =>
    Math.min(upload.personaImportMaxFileSizeMb || PERSONA_IMPORT_MAX_MB, PERSONA_IMPORT_MAX_MB),
};

/** In megabytes. */
export const useImportLimit = (kind: keyof typeof limits) => useClientSettings(({ values }) => limits[kind](values));
export const readImportLimit = (kind: keyof typeof limits) => limits[kind](useClientSettings.getState().values);
