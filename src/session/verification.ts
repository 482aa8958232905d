import { t } from "@/core/i18n";
import { getCompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { currentSession } from "@/core/sessionGuard";
import { reportAuthFailure } from "./authFailure";
import { session, setSession } from "./state";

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
  const answer = await formRequest("sendingRegistrationCode", "authError", failedKey, () => call(recipient.trim()));
  return answer && Number(answer.nextSendAvailableAt);
}

export async function sendPasswordResetCode(identifier: string): Promise<number | null> {
  if (isResettingPassword()) return null;
  const answer = await formRequest(
    "sendingPasswordResetCode",
    "passwordResetError",
    "errors.operations.sendPasswordResetCodeFailed",
    () => getCompanionClient().sendPasswordResetCode({ identifier: identifier.trim() }),
  );
  return answer && Number(answer.nextSendAvailableAt);
}

export async function resetPasswordWithCode(identifier: string, code: string, password: string): Promise<boolean> {
  if (isResettingPassword()) return false;
  const request = { identifier: identifier.trim(), verificationCode: code.trim(), password: password.trim() };
  const answer = await formRequest(
    "resettingPassword",
    "passwordResetError",
    "errors.operations.resetPasswordFailed",
    () => getCompanionClient().resetPasswordWithCode(request),
  );
  return answer !== null;
}

function isResettingPassword(): boolean {
  return session().sendingPasswordResetCode || session().resettingPassword;
}

/** One request of a signed-out form: its busy flag, and the failure beside the fields where the user can mend it. */
async function formRequest<Answer>(
  flag: "sendingRegistrationCode" | "sendingPasswordResetCode" | "resettingPassword",
  errorField: "authError" | "passwordResetError",
  failedKey: string,
  call: () => Promise<Answer>,
): Promise<Answer | null> {
  const guard = currentSession();
  setSession({ [flag]: true, [errorField]: "" });
  try {
    return await call();
  } catch (failure) {
    if (!guard.holds()) return null;
    setSession({ [errorField]: reportAuthFailure(failure, companionRPCErrorMessage(failure, failedKey)) });
    return null;
  } finally {
    setSession({ [flag]: false });
  }
}

export const clearAuthError = () => setSession({ authError: "" });
export const clearPasswordResetError = () => setSession({ passwordResetError: "" });
