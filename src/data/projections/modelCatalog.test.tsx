/*
 * Checks the stored model catalog from both ends: applyLocalModelCatalog writes it, and the hook
 * or hydrateLocalModelCatalog reads it back. The entries on show and the running read live in
 * module state, which outlasts a test, so both that state and the tables are reset before each
 * one.
 */
import { act, renderHook, waitFor } from "@testing-library/react-native";
import { startNewSession } from "@/core/sessionGuard";
import { companionDatabase } from "@/data/database";
import { models } from "@/data/database/schema";
import { device } from "@/platform/device";
import { killAtStatement } from "@/platform/sql.node";
import {
  applyLocalModelCatalog,
  hydrateLocalModelCatalog,
  resetLocalModelCatalogRuntime,
  useLocalModelCatalog,
  type PublishedModel,
} from "./modelCatalog";

const aModel = (id: string, changes: Partial<PublishedModel> = {}): PublishedModel => ({
  id,
  displayName: `Model ${id}`,
  provider: "p",
  modelGroup: "official",
  vision: true,
  internationalOnly: false,
  userPriceCurrency: "USD",
  userUncachedInputPricePerMillion: "1.5",
  userOutputPricePerMillion: "",
  reasoningAllowedOptions: ["low", "high"],
  reasoningDefaultOption: "low",
  showLimitedFreeTag: false,
  ...changes,
});
const storedIds = async () => (await companionDatabase.db.select({ id: models.id }).from(models)).map(({ id }) => id);

beforeEach(async () => {
  resetLocalModelCatalogRuntime();
  await companionDatabase.write((writer) => writer.reset());
});

test("the published catalog is stored whole and followed by its readers", async () => {
  const { result } = await renderHook(() => useLocalModelCatalog());
  expect(result.current).toEqual([]);
  const entries = [aModel("z"), aModel("a", { modelGroup: "other", internationalOnly: true })];
  // The second catalog replaces the first one whole, so the model old must be gone from the list.
  // Any group but official, such as other, reads as cost_effective.
  await act(() => Promise.all([applyLocalModelCatalog([aModel("old")]), applyLocalModelCatalog(entries)]));
  await waitFor(() => expect(result.current).toEqual([entries[0], { ...entries[1], modelGroup: "cost_effective" }]));
  await act(() => applyLocalModelCatalog([]));
  await waitFor(() => expect(result.current).toEqual([]));
});

test("the domestic edition neither stores nor shows international models", async () => {
  const international = aModel("i", { internationalOnly: true });
  await applyLocalModelCatalog([international]);
  // The edition changes after the model was stored, so hydration has to filter the rows it reads.
  // The later apply then deletes the row i, as the domestic catalog doesn't hold it.
  const buildConfig = jest.replaceProperty(device, "buildConfig", { ostrel: { clientEdition: "cn" } });
  const { result } = await renderHook(() => useLocalModelCatalog());
  await act(hydrateLocalModelCatalog);
  expect(result.current).toEqual([]);
  await act(() => applyLocalModelCatalog([international, aModel("d")]));
  expect(await storedIds()).toEqual(["d"]);
  buildConfig.restore();
});

test("unreadable options read as none", async () => {
  const row = { id: "m", reasoning_allowed_options_json: "[oops" };
  await companionDatabase.write((writer) => writer.applyChanges({ models: { created: [row] } }));
  const { result } = await renderHook(() => useLocalModelCatalog());
  await waitFor(() => expect(result.current).toMatchObject([{ id: "m", reasoningAllowedOptions: [] }]));
});

test("a catalog of an ended session isn't stored", async () => {
  const applied = applyLocalModelCatalog([aModel("m")]);
  // The call above has already taken its session, before its first await. The write asks whether
  // that session still holds, and gives an empty list without changing a row.
  startNewSession();
  expect(await applied).toEqual([]);
  expect(await storedIds()).toEqual([]);
});

test("a start that can't read the catalog is forgotten, and the next one reads it", async () => {
  jest.spyOn(console, "error").mockImplementation();
  await applyLocalModelCatalog([aModel("m")]);
  killAtStatement(1);
  await expect(hydrateLocalModelCatalog()).rejects.toThrow();
  await companionDatabase.close();
  const { result } = await renderHook(() => useLocalModelCatalog());
  // The failed read has cleared the kept promise, so the hook's effect starts a new read. This
  // call joins it and waits for the first rows.
  await act(hydrateLocalModelCatalog);
  expect(result.current).toMatchObject([{ id: "m" }]);
});
