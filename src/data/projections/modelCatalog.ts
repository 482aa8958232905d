import { getTableColumns } from "drizzle-orm";
import { useEffect } from "react";
import { create } from "zustand";
import { currentSession } from "@/core/sessionGuard";
import { isDomesticCompanionClient } from "@/core/settings/clientIdentity";
import { parseJson } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { observeQuery } from "@/data/database/observe";
import { models, type ModelCatalogModel } from "@/data/database/schema";
import { createProjector } from "./projector";

/** A language model that a being may use. */
export interface ModelCatalogEntry {
  id: string;
  displayName: string;
  provider: string;
  modelGroup: "official" | "cost_effective";
  /** Accepts images. */
  vision: boolean;
  internationalOnly: boolean;
  userPriceCurrency: string;
  /** Decimal numbers as text; "" when the server publishes no price. */
  userUncachedInputPricePerMillion: string;
  userOutputPricePerMillion: string;
  reasoningAllowedOptions: string[];
  reasoningDefaultOption: string;
  showLimitedFreeTag: boolean;
}

/** An entry as the client settings bring it. */
export type PublishedModel = Omit<ModelCatalogEntry, "modelGroup"> & { modelGroup: string };

const columns = getTableColumns(models);

/** The entry, or none when this edition of the app doesn't offer the model. */
function offeredEntry(model: PublishedModel): ModelCatalogEntry[] {
  if (model.internationalOnly && isDomesticCompanionClient()) return [];
  return [{ ...model, modelGroup: model.modelGroup === "official" ? "official" : "cost_effective" }];
}

function rowOf({ reasoningAllowedOptions, ...entry }: ModelCatalogEntry): ModelCatalogModel {
  return { ...entry, reasoningAllowedOptionsJSON: JSON.stringify(reasoningAllowedOptions) };
}

const projectRows = createProjector(({ reasoningAllowedOptionsJSON, ...model }: ModelCatalogModel) => {
  // A damaged list must not keep the user out of the app.
  const options = parseJson(reasoningAllowedOptionsJSON);
  return offeredEntry({ ...model, reasoningAllowedOptions: Array.isArray(options) ? options.map(String) : [] });
});

/** Makes the stored catalog equal to the published one. Gives what was stored: nothing when the session has ended. */
export async function applyLocalModelCatalog(published: readonly PublishedModel[]): Promise<ModelCatalogEntry[]> {
  const session = currentSession();
  const catalog = published.flatMap(offeredEntry);
  return companionDatabase.write(async (writer) => {
    const stored = await writer.db.select({ id: models.id }).from(models);
    if (!session.holds()) return [];
    const offered = new Set(catalog.map(({ id }) => id));
    const records = catalog.map(rowOf).map((row) => {
      const values = Object.entries(columns).map(([field, { name }]) => [name, row[field as keyof ModelCatalogModel]]);
      return Object.fromEntries(values);
    });
    const deleted = stored.map(({ id }) => id).filter((id) => !offered.has(id));
    await writer.applyChanges({ models: { updated: records, deleted } });
    return catalog;
  });
}

const useCatalog = create<{ entries: ModelCatalogEntry[] }>()(() => ({ entries: [] }));
let hydration: Promise<void> | undefined;
let endHydration = () => {};

/** Starts following the stored catalog; settles when it has been read for the first time. */
export function hydrateLocalModelCatalog(): Promise<void> {
  return (hydration ??= new Promise((resolve, reject) => {
    let hasRead = false;
    const stop = observeQuery(
      companionDatabase.db.select().from(models),
      (rows) => {
        hasRead = true;
        useCatalog.setState({ entries: projectRows(rows) });
        resolve();
      },
      {
        columns: Object.keys(columns) as (keyof ModelCatalogModel)[],
        onError(error) {
          console.error("[model catalog] not read", { error: String(error) });
          // Entries that have been read stay. If the first read fails, the next call starts again.
          if (hasRead) return;
          reject(error);
          resetLocalModelCatalogRuntime();
        },
      },
    );
    endHydration = () => {
      stop();
      resolve();
    };
  }));
}

export function resetLocalModelCatalogRuntime(): void {
  endHydration();
  hydration = undefined;
  useCatalog.setState({ entries: [] });
}

/** The models that this edition of the app offers. */
export function useLocalModelCatalog(): ModelCatalogEntry[] {
  useEffect(() => {
    // A failure shows as an empty catalog; the session's own start reports it.
    hydrateLocalModelCatalog().catch(() => undefined);
  }, []);
  return useCatalog(({ entries }) => entries);
}
