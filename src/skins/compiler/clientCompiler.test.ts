import { sessionStore } from "@/session/state";
import { clientCompiler } from "./clientCompiler";
import { inputOf } from "./compiler.testing";

let loads = 0;
jest.mock("typescript", () => {
  loads += 1;
  return jest.requireActual<object>("typescript");
});

const digest = jest.fn(async () => "version");

it("loads the compiler for the first skin, not for the app, and forgets what one person compiled", async () => {
  const input = inputOf({ "index.tsx": "export const a = 1;" });
  expect(loads).toBe(0);
  const cancelled = AbortSignal.abort();
  await expect(clientCompiler.compileClientProject(input, digest, { signal: cancelled })).rejects.toThrow(
    "UI_CANCELLED",
  );

  const { artifact } = await clientCompiler.compileClientProject(input, digest);
  expect(artifact).toMatchObject({ version: "version", modules: [] });
  expect(await clientCompiler.describeProjectTypes("type A = 1;", "A")).toBe("type A = 1;");
  expect(loads).toBe(1);

  const reset = jest.spyOn(clientCompiler, "resetClientCompiler");
  sessionStore.setState({ accessToken: "renewed" });
  expect(reset).not.toHaveBeenCalled();
  sessionStore.setState({ userId: "8" });
  expect(reset).toHaveBeenCalledTimes(1);
});
