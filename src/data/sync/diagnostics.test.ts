import { companionSyncDiagnostics } from "./diagnostics";

test("a damaged record fails the pull, and what it says stays out of the log", () => {
  const log = jest.spyOn(console, "error").mockImplementation();
  const records = ['{"id":"1"}', '{"id":"2","text":"Only for you'];
  expect(() => companionSyncDiagnostics.parseProtoJSONItems(records, "messages", "created")).toThrow(SyntaxError);
  const details = expect.objectContaining({ collection: "messages", action: "created", index: 1 });
  expect(log).toHaveBeenCalledWith(expect.any(String), details);
  expect(JSON.stringify(log.mock.calls)).not.toContain("Only for you");
});
