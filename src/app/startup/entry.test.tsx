import { globSync } from "node:fs";
import { resolve } from "node:path";

const mockUnwanted = jest.fn();
jest.mock("typescript", () => mockUnwanted("the compiler of skins"));
jest.mock("@/slots/runtime/presentationSource.generated", () => mockUnwanted("the built-in look's source"));

// Each takes longer to load than all the rest, and most sessions never need it.
test("the app starts without what only making a skin takes", () => {
  jest.requireActual("@/app/startup/prepare");
  for (const layout of globSync("src/routes/**/_layout.tsx")) jest.requireActual(resolve(layout));
  expect(mockUnwanted.mock.calls).toEqual([]);
});
