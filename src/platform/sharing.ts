import { isAvailableAsync, shareAsync } from "expo-sharing";

/** Offers a file to other apps; false when the device has no share sheet. */
export async function shareFile(uri: string, { mimeType, title }: { mimeType: string; title: string }) {
  if (!(await isAvailableAsync())) return false;
  await shareAsync(uri, { mimeType, dialogTitle: title });
  return true;
}

/** Whether one learns that something was shared. The phone's share sheet ends the same way when it was dismissed. */
export const tellsWhenShared = false;
