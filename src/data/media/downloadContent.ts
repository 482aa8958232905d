import { files } from "@/platform/files";

/** Downloads a piece of the account's content into a file and gives the answer's status. */
export async function downloadContent(
  address: string,
  { accessToken, to, signal }: { accessToken: string; to: string; signal: AbortSignal },
): Promise<number> {
  const headers = { Authorization: `Bearer ${accessToken.trim()}` };
  return (await files.download(address, to, { headers, signal })).status;
}
