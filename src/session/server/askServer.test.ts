import { setSession } from "../state";
import { askServer } from "./askServer";

test("a call may take as long as its page waits: a large upload isn't broken off halfway", async () => {
  const request = jest.spyOn(globalThis, "fetch").mockResolvedValue(Response.json({}));
  setSession({ authPhase: "authenticated", accessToken: "token" });
  await askServer((client) => client.getUserCustomPrompt({}), 65_000);
  const timeout = new Headers(request.mock.lastCall![1]?.headers).get("connect-timeout-ms");
  expect(Number(timeout)).toBeGreaterThan(60_000);
});
