import { env } from "@/platform/env";
import { buildCompanionWSURL, isTunnel, normalizeBaseURL } from "./serverAddress";

test("the API address is brought into one form", () => {
  const addresses = {
    " api.example.com/ ": "http://api.example.com",
    "//api.example.com": "http://api.example.com",
    "https://ada:secret@api.example.com/v1//?q=1#top": "https://api.example.com/v1",
    "http://api.example.com/a@b": "http://api.example.com/a@b",
    "http://ada:secret@/": "http:",
  };
  expect(Object.keys(addresses).map(normalizeBaseURL)).toEqual(Object.values(addresses));
  expect(() => normalizeBaseURL("  ")).toThrow("Missing EXPO_PUBLIC_OSTREL_API_URL");
});

test("a development build finds the websocket where its code came from", () => {
  jest.replaceProperty(env, "webSocketUrl", " ");
  const found = [[], ["", "10.0.0.5:8081"], ["exp://10.0.0.6:8081/x"]].map((developmentHosts) => {
    jest.replaceProperty(env, "developmentHosts", developmentHosts);
    return buildCompanionWSURL();
  });
  expect(found).toEqual(["ws://127.0.0.1:8191/ws", "ws://10.0.0.5:8191/ws", "ws://10.0.0.6:8191/ws"]);
  jest.replaceProperty(env, "webSocketUrl", " wss://api.example.com/ws ");
  expect(buildCompanionWSURL()).toBe("wss://api.example.com/ws");
  jest.restoreAllMocks();
});

test("only the tunnel's own domains count as one", () => {
  const addresses = ["https://a.ngrok-free.app", "https://ngrok-free.app.example.com", "http://"];
  expect(addresses.map(isTunnel)).toEqual([true, false, false]);
});
