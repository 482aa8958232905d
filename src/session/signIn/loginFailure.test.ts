import { Code, ConnectError } from "@connectrpc/connect";
import { UserErrorDetailSchema } from "@/core/rpc/gen/companion/v1/companion_pb";
import { LoginInitializationError, loginFailureFeedback } from "./loginFailure";

const refused = (detail: { reason?: string; supportCode?: string; requestId?: string }) =>
  new ConnectError("refused", Code.PermissionDenied, undefined, [{ desc: UserErrorDetailSchema, value: detail }]);

test.each([
  ["the stage after the credentials", new LoginInitializationError("APP-AUTH-503", refused({})), "APP-AUTH-503"],
  [
    "the server's own code",
    refused({ supportCode: "APP-AUTH-301", reason: "auth.accountUnavailable" }),
    "APP-AUTH-301",
  ],
  ["a wrong password", refused({ reason: "auth.invalidCredentials" }), "APP-AUTH-101"],
  ["a closed account", refused({ reason: "auth.accountUnavailable" }), "APP-AUTH-102"],
  ["no connection", new ConnectError("", Code.Unknown, undefined, undefined, new TypeError()), "APP-AUTH-401"],
  ["a server that is away", new ConnectError("", Code.Unavailable), "APP-AUTH-401"],
  ["no answer in time", new ConnectError("", Code.DeadlineExceeded), "APP-AUTH-402"],
  ["an unknown refusal", new ConnectError("", Code.Internal), "APP-AUTH-999"],
  ["a fault of the app", new Error("bug"), "APP-AUTH-999"],
])("support reads %s from its code", (_case, failure, code) => {
  expect(loginFailureFeedback(failure, "mine")).toMatchObject({
    code,
    requestId: "mine",
    message: expect.stringContaining(code),
  });
});

test("the id that the server gave the request is the one that support finds", () => {
  expect(loginFailureFeedback(refused({ requestId: "server's" }), "mine").requestId).toBe("server's");
});
