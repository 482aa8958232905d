import { useClientSettings } from "./settings/clientSettings";

/** The product's own assistant: a being with the company's mark, which most people can't change. */
export const isAssistant = (being: { sourceType: string } | null | undefined) =>
  being?.sourceType === "ostrel_assistant";

/** The server decides which users may edit the assistant. */
export const useCanEditAssistant = () => useClientSettings(({ values }) => values.contact.canEditOstrelAssistant);
