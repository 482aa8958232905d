import { isAvailableAsync, shareAsync } from "expo-sharing";

/** Offers a file to other apps; false when the device has no share sheet. */
export async function shareFile(uri: string, { mimeType, title }: { mimeType: string; title: string }) {
  if (!(await isAvailableAsync())) return false;
  await shareAsync(uri, { mimeType, dialogTitle: title });
  return true;
}

/**
 * Whether the app learns that the user has really shared something. The phone's share sheet doesn't tell whether it was
 * dismissed.
 */
export const tellsWhenShared = false;
