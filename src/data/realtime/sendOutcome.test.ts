import { outcomeOfSend, type SendOutcome, type SendReport } from "./sendOutcome";

const error = (kept: boolean | undefined, code = "LLM-MODEL-001"): SendReport => ({ kind: "error", kept, code });
const status = (active: boolean, stored: boolean): SendReport => ({ kind: "status", active, stored });

test.each<[string, SendReport, boolean, SendOutcome["shownCopy"], boolean]>([
  ["the reply is still running", status(true, false), false, "stays", false],
  ["running and already stored", status(true, true), false, "goes", true],
  ["ended and stored", status(false, true), false, "goes", true],
  ["never arrived", status(false, false), true, "goes", true],
  ["failed after it was stored", error(true), false, "fails", true],
  ["failed unstored", error(false), true, "fails", true],
  ["refused for its content", error(false, "APP-CONTENT-001"), true, "goes", true],
  ["refused for the balance", error(false, "APP-BALANCE-001"), true, "goes", true],
  ["an error that doesn't say: the server is asked", error(undefined), false, "fails", false],
])("%s", (_name, report, returnsText, shownCopy, isSettled) => {
  expect(outcomeOfSend(report)).toEqual({ returnsText, shownCopy, isSettled });
});
