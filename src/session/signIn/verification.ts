import { Code, ConnectError } from "@connectrpc/connect";
import { t } from "@/core/i18n";
import { getCompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { makeOnce } from "@/core/rpc/once";
import { currentSession } from "@/core/sessionGuard";
import { clearFailure, showFailure } from "../server/saving";
import { session, setSession } from "../state";
import { reportAuthFailure } from "./authFailure";
import { tryToSignIn } from "./signIn";

export function sendRegistrationEmailCode(email: string): Promise<number | null> {
  return sendRegistrationCode(email, "errors.local.emailRequired", "errors.operations.sendEmailCodeFailed", (address) =>
    getCompanionClient().sendRegistrationEmailCode({ email: address }),
  );
}

export function sendRegistrationPhoneCode(phone: string): Promise<number | null> {
  return sendRegistrationCode(phone, "errors.local.phoneRequired", "errors.operations.sendPhoneCodeFailed", (number) =>
    getCompanionClient().sendRegistrationPhoneCode({ phone: number }),
  );
}

async function sendRegistrationCode(
  recipient: string,
  missingKey: string,
  failedKey: string,
  call: (recipient: string) => Promise<{ nextSendAvailableAt: bigint }>,
): Promise<number | null> {
  const { authPhase, sendingRegistrationCode } = session();
  if (authPhase === "checking_session" || sendingRegistrationCode) return null;
  if (!recipient.trim()) {
    setSession({ authError: t(missingKey) });
    return null;
  }
  setSession({ authError: "" });
  const answer = await formRequest(
    "sendingRegistrationCode",
    failedKey,
    () => call(recipient.trim()),
    (text, failure) => setSession({ authError: reportAuthFailure(failure, text) }),
  );
  return answer && Number(answer.nextSendAvailableAt);
}

export async function sendPasswordResetCode(identifier: string): Promise<number | null> {
  if (isResettingPassword()) return null;
  const answer = await formRequest("sendingPasswordResetCode", "errors.operations.sendPasswordResetCodeFailed", () =>
    getCompanionClient().sendPasswordResetCode({ identifier: identifier.trim() }),
  );
  return answer && Number(answer.nextSendAvailableAt);
}

export async function resetPasswordWithCode(identifier: string, code: string, password: string): Promise<boolean> {
  if (isResettingPassword()) return false;
  const request = { identifier: identifier.trim(), verificationCode: code.trim(), password: password.trim() };
  const answer = await formRequest("resettingPassword", "errors.operations.resetPasswordFailed", () =>
    makeOnce<object>({
      content: ["password", request],
      send: (call) => getCompanionClient().resetPasswordWithCode(request, call),
      find: () => tryToSignIn(request.identifier, request.password),
    }),
  );
  return answer !== null;
}

function isResettingPassword(): boolean {
  return session().sendingPasswordResetCode || session().resettingPassword;
}

/** Makes a call for a form that is used while signed out, and sets the form's busy flag meanwhile. */
async function formRequest<Answer>(
  flag: "sendingRegistrationCode" | "sendingPasswordResetCode" | "resettingPassword",
  failedKey: string,
  call: () => Promise<Answer>,
  tell: (text: string, failure: unknown) => void = showFailure,
): Promise<Answer | null> {
  const guard = currentSession();
  clearFailure();
  setSession({ [flag]: true });
  try {
    return await call();
  } catch (failure) {
    // The server refuses a second code so soon after the first. The first one is still valid, so the user is told that.
    const isTooSoon = ConnectError.from(failure).code === Code.ResourceExhausted;
    const key = isTooSoon ? "errors.local.codeStillValid" : failedKey;
    if (guard.holds()) tell(companionRPCErrorMessage(failure, key), failure);
    return null;
  } finally {
    setSession({ [flag]: false });
  }
}
