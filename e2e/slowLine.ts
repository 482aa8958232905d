import { connect, createServer, type AddressInfo, type Socket } from "node:net";
import { setTimeout as sleep } from "node:timers/promises";
import type { TestServer } from "../server";

/** A browser's question whether it may send the actual request. A phone never asks. */
const isPreflight = (piece: Buffer) => piece.subarray(0, 8).toString() === "OPTIONS ";

/**
 * A slow connection to the server. Every answer takes `ms` milliseconds longer, and what the device sends leaves with
 * `bytesPerMs`. Changes apply from the next data on. As in a phone's network, data that has left the device arrives
 * even after the device has hung up.
 */
export async function slowLine({ url }: Pick<TestServer, "url">) {
  const line = { ms: 0, bytesPerMs: Infinity };
  const sockets = new Set<Socket>();
  const entrance = createServer((device) => {
    const server = connect(Number(new URL(url).port), "127.0.0.1");
    let isFree = false;
    let leaving = Promise.resolve();
    device.on("data", (piece) => {
      isFree = isPreflight(piece);
      const ms = piece.length / line.bytesPerMs;
      if (ms > 0) leaving = leaving.then(() => sleep(ms));
      void leaving.then(() => later(() => server.write(piece)));
    });
    server.on("data", (piece) => later(() => device.write(piece)));

    function later(pass: () => void): void {
      const halfway = isFree ? 0 : line.ms / 2;
      if (halfway === 0) pass();
      else setTimeout(pass, halfway);
    }
    for (const [socket, other] of [
      [device, server],
      [server, device],
    ] as const) {
      sockets.add(socket);
      socket.on("error", () => other.destroy());
      socket.on("close", () => {
        sockets.delete(socket);
        void leaving.then(() => other.destroy());
      });
    }
  });
  await new Promise<void>((resolve) => entrance.listen(0, "127.0.0.1", resolve));
  const address = `127.0.0.1:${(entrance.address() as AddressInfo).port}`;
  return Object.assign(line, {
    url: `http://${address}`,
    wsUrl: `ws://${address}/ws`,
    close() {
      entrance.close();
      for (const socket of sockets) socket.destroy();
    },
  });
}
