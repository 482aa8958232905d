import { Code, ConnectError } from "@connectrpc/connect";
import { currentSession, startNewSession } from "@/core/sessionGuard";
import { initialSessionState, setSession } from "@/session/state";
import { ImportAbandoned } from "./askForImport";
import { useChatImportStore, usePersonaImportStore } from "./importStores";
import { previewPersonaDraft } from "./personaDraft";

const mockClient = { previewPersonaImport: jest.fn(), getPersonaImportDraft: jest.fn() };
jest.mock("@/core/rpc/client", () => ({
  ...jest.requireActual("@/core/rpc/client"),
  getCompanionClient: () => mockClient,
}));

const draft = (status: string, more = {}) => ({ status, recordId: "7", name: "Mira", sourceChars: 12n, ...more });
const read = () => previewPersonaDraft("mira.md", new Uint8Array([1]));

beforeEach(() => {
  jest.useFakeTimers();
  setSession({ ...initialSessionState, authPhase: "authenticated", userId: "1", accessToken: "token" });
});
afterEach(() => jest.useRealTimers());

test("an analysis outlives a broken line, and one that fails never becomes an empty draft", async () => {
  mockClient.previewPersonaImport.mockResolvedValue(draft("failed", { name: "" }));
  await expect(read()).rejects.toThrow("persona.importFailed");

  mockClient.previewPersonaImport.mockResolvedValue(draft("running"));
  mockClient.getPersonaImportDraft
    .mockRejectedValueOnce(new ConnectError("network", Code.Unknown))
    .mockResolvedValue(draft("ready"));
  const reading = read();
  await jest.advanceTimersByTimeAsync(4_100);
  expect(await reading).toMatchObject({ fileName: "mira.md", name: "Mira", sourceChars: 12 });

  mockClient.getPersonaImportDraft.mockResolvedValue(draft("running"));
  const endless = expect(read()).rejects.toThrow("persona.importTimeout");
  await jest.advanceTimersByTimeAsync(180_000);
  await endless;
});

test("what one user brought is nothing to the next", async () => {
  const file = { name: "chats.json", size: 1, content: new Uint8Array([1]) };
  useChatImportStore.getState().setPreview({ file, provider: "Claude", conversations: [] });
  usePersonaImportStore.getState().setDraft({ fileName: "a" } as never);
  setSession({ accessToken: "renewed" });
  expect(useChatImportStore.getState().file).toBe(file);

  let answer = (_: unknown) => {};
  mockClient.previewPersonaImport.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const late = expect(read()).rejects.toThrow(ImportAbandoned);
  startNewSession();
  setSession({ userId: "2", accessToken: "other" });
  answer(draft("ready"));
  await late;
  expect(currentSession().holds()).toBe(true);
  expect(useChatImportStore.getState().file).toBeUndefined();
  expect(usePersonaImportStore.getState().draft).toBeUndefined();
});
