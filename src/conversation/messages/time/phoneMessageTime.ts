import { createStoredSwitch } from "@/ui/kit/storedSwitch";

/** Whether the phone's conversations show times beside their messages. */
export const [PhoneMessageTimeProvider, usePhoneMessageTime] = createStoredSwitch("ostrel_phone_show_message_time", {
  initially: false,
  failure: "settings.phoneMessageTimeSaveFailed",
});
