import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { env } from "@/platform/env";

/** Serves the account's content to the media stores from a real server on this machine. */
export async function startContentServer() {
  /** By address, as in "/being-avatars/content?avatar_ref=a". */
  const content = new Map<string, Uint8Array | string>();
  const requests: { address: string; authorization?: string }[] = [];
  let held: Promise<void> | undefined;
  const server = createServer(async ({ url = "", headers }, response) => {
    requests.push({ address: url, authorization: headers.authorization });
    await held;
    const body = content.get(url);
    response.writeHead(body === undefined ? 404 : 200).end(body ?? "not found");
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  env.apiBaseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
  return {
    content,
    requests,
    /** Answers nothing until the returned function is called. */
    hold(): () => void {
      let release = () => {};
      held = new Promise((resolve) => (release = resolve));
      return release;
    },
    /** Settles when a request has come in. */
    async requested(count = 1) {
      while (requests.length < count) await new Promise((resolve) => setTimeout(resolve, 2));
    },
    close: () => {
      server.closeAllConnections();
      server.close();
    },
  };
}
