import { globSync } from "node:fs";
import { resolve } from "node:path";

const mockUnwanted = jest.fn();
jest.mock("typescript", () => mockUnwanted("the compiler of skins"));
jest.mock("@/slots/runtime/presentationSource.generated", () => mockUnwanted("the built-in look's source"));

// Each of these modules takes longer to load than everything else together, and most sessions never need them.
test("the app starts without what only making a skin takes", () => {
  jest.requireActual("@/app/startup/prepare");
  for (const layout of globSync("src/routes/**/_layout.tsx")) jest.requireActual(resolve(layout));
  expect(mockUnwanted.mock.calls).toEqual([]);
});
