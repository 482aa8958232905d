/** Tests import this file as "@/platform/sharing.node" to set `available` and to read what was shared. */
export const shareSheet = {
  available: true,
  shared: [] as { uri: string; mimeType: string; title: string }[],
};

export async function shareFile(uri: string, options: { mimeType: string; title: string }): Promise<boolean> {
  if (shareSheet.available) shareSheet.shared.push({ uri, ...options });
  return shareSheet.available;
}

export const tellsWhenShared = true;
