import { createStoredSwitch } from "@/ui/kit/storedSwitch";

/** Whether replies tell how many memories they recalled. */
export const [RecallDisplayProvider, useRecallDisplay] = createStoredSwitch("ostrel_chat_show_recall_count", {
  initially: true,
  failure: "settings.recallDisplaySaveFailed",
});
