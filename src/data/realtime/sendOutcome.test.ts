import { outcomeOfSend, type SendOutcome, type SendReport } from "./sendOutcome";

const error = (kept: boolean | undefined, code = "LLM-MODEL-001"): SendReport => ({ kind: "error", kept, code });
const status = (active: boolean, stored: boolean): SendReport => ({ kind: "status", active, stored });

test.each<[string, SendReport, boolean, SendOutcome["textGoesTo"], SendOutcome["shownCopy"], boolean]>([
  ["the reply is still running", status(true, false), true, null, "stays", false],
  ["running and already stored", status(true, true), true, null, "goes", true],
  ["ended and stored", status(false, true), false, null, "goes", true],
  ["never arrived", status(false, false), true, "draft", "goes", true],
  ["failed after it was stored", error(true), true, null, "fails", true],
  ["failed unstored", error(false), true, "failed draft", "fails", true],
  ["failed unstored, after a restart", error(false), false, "draft", "stays", true],
  ["refused for its content", error(false, "APP-CONTENT-001"), true, "failed draft", "goes", true],
  ["refused for the balance", error(false, "APP-BALANCE-001"), true, "failed draft", "goes", true],
  ["an error that doesn't say: asked about later", error(undefined), true, "failed draft", "fails", false],
  ["the same after a restart", error(undefined), false, null, "stays", false],
])("%s", (_name, report, showsCopy, textGoesTo, shownCopy, isSettled) => {
  expect(outcomeOfSend(report, showsCopy)).toEqual({ textGoesTo, shownCopy, isSettled });
});
