import { Code, ConnectError } from "@connectrpc/connect";
import { exists, t } from "@/core/i18n";
import { userErrorDetail } from "@/core/rpc/failureTexts";

/** A failure after the server had accepted the credentials; the code tells support at which stage. */
export class LoginInitializationError extends Error {
  constructor(
    readonly supportCode: string,
    override readonly cause: unknown,
  ) {
    super("login_initialization_failed");
    this.name = "LoginInitializationError";
  }
}

interface LoginFailureFeedback {
  code: string;
  /** The id that support can look up. */
  requestId: string;
  message: string;
}

export function loginFailureFeedback(failure: unknown, requestId: string): LoginFailureFeedback {
  const detail = userErrorDetail(failure);
  const code = loginSupportCode(failure, detail?.supportCode, detail?.reason);
  const textKey = `auth.loginErrors.${code}`;
  const feedback = { code, requestId: detail?.requestId || requestId };
  const message = t(exists(textKey) ? textKey : "auth.loginErrors.APP-AUTH-999");
  return { ...feedback, message: t("auth.loginFailureDiagnostic", { ...feedback, message }) };
}

function loginSupportCode(failure: unknown, fromServer: string | undefined, reason: string | undefined): string {
  if (failure instanceof LoginInitializationError) return failure.supportCode;
  if (fromServer) return fromServer;
  if (reason === "auth.invalidCredentials") return "APP-AUTH-101";
  if (reason === "auth.accountUnavailable") return "APP-AUTH-102";
  if (!(failure instanceof ConnectError)) return "APP-AUTH-999";
  if (failure.code === Code.DeadlineExceeded) return "APP-AUTH-402";
  // Without a connection there is no error code from the server, only the TypeError of `fetch`.
  if (failure.code === Code.Unavailable || failure.cause instanceof TypeError) return "APP-AUTH-401";
  return "APP-AUTH-999";
}
