import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { Companion, type CompanionOptions } from "./companion";
import { createControl, type Control } from "./control";
import { features } from "./features";
import { stopReplies } from "./features/chats";
import { createStudioLink, stopDesigners, STUDIO_PATH } from "./features/designer";
import { stopPhones } from "./features/phone/writing";
import { createHttpHandler, isLocal } from "./http";
import { createRealtime } from "./realtime";
import { createCallHandler } from "./rpc";

export type { Control } from "./control";

export interface TestServer {
  url: string;
  wsUrl: string;
  control: Control;
  /** Makes the server unreachable until `comeBack`, which opens it at the same address and with all its data. */
  goAway(): Promise<void>;
  comeBack(): Promise<void>;
  close(): Promise<void>;
}

/** The local companion server, on the loopback address only. Port 0 takes any free one. */
export async function startServer({
  port = 0,
  ...options
}: CompanionOptions & { port?: number } = {}): Promise<TestServer> {
  const companion = new Companion(options);
  const realtime = createRealtime(companion, features);
  const studioLink = createStudioLink(companion);
  const control = createControl(companion, realtime);
  const http = createServer(createHttpHandler(companion, features, control, createCallHandler(companion, features)));
  http.on("upgrade", (request, socket, head) => {
    const links = new Map([
      ["/ws", realtime],
      [STUDIO_PATH, studioLink],
    ]);
    const link = isLocal(request.headers.origin) && links.get(request.url ?? "");
    if (link) link.accept(request, socket, head);
    else socket.destroy();
  });

  const listen = (at: number) =>
    new Promise<void>((resolve, reject) => http.once("error", reject).listen(at, "127.0.0.1", resolve));
  const goAway = () =>
    new Promise<void>((resolve) => {
      http.close(() => resolve());
      realtime.close();
      studioLink.close();
      http.closeAllConnections();
    });

  await listen(port);
  const address = `127.0.0.1:${(http.address() as AddressInfo).port}`;
  return {
    url: `http://${address}`,
    wsUrl: `ws://${address}/ws`,
    control,
    goAway,
    comeBack: () => listen(Number(address.split(":")[1])),
    close() {
      stopReplies(companion);
      stopPhones(companion);
      stopDesigners(companion);
      return goAway();
    },
  };
}
