import type { ModelCatalogEntry } from "@/data/projections/modelCatalog";

/** The entries of one name: the same model, reached by its official or by a cheaper source. */
export interface ModelCard {
  name: string;
  family: string;
  variants: ModelCatalogEntry[];
}

export interface ModelChoice {
  /** "" follows the default model, which only the assistant may; it may also name a model that has left the catalog. */
  modelId: string;
  /** Absent while the user leaves it to the model. */
  reasoning?: string;
}

/** In the catalog's order. */
export function modelCards(catalog: ModelCatalogEntry[], familyOf: (entry: ModelCatalogEntry) => string): ModelCard[] {
  const cards = new Map<string, ModelCard>();
  for (const entry of catalog) {
    const card = cards.get(entry.displayName);
    if (card) card.variants.push(entry);
    else cards.set(entry.displayName, { name: entry.displayName, family: familyOf(entry), variants: [entry] });
  }
  return [...cards.values()];
}

interface StoredChoice {
  modelId: string;
  reasoningOption: string;
  /** Absent for the assistant, whose choice of a model may also be empty. */
  reasoningEnabled?: boolean;
}

/** What the picker opens with. */
export function initialChoice(catalog: ModelCatalogEntry[], stored: StoredChoice, isAssistant: boolean): ModelChoice {
  const { modelId, reasoningOption, reasoningEnabled } = stored;
  if (isAssistant) return { modelId, reasoning: reasoningOption || undefined };
  const own = catalog.find(({ id }) => id === modelId);
  // The being's model no longer exists: offers the first one, with its default settings.
  if (!own) return { modelId: catalog[0]?.id ?? "" };
  const isOff = !reasoningEnabled && own.reasoningAllowedOptions.includes("off");
  return { modelId, reasoning: reasoningOption || (isOff ? "off" : undefined) };
}

/** The variant of the card from the same source as the current selection. */
export function variantFor(card: ModelCard, selected: ModelCatalogEntry | undefined): ModelCatalogEntry {
  const group = selected?.modelGroup ?? "cost_effective";
  return card.variants.find(({ modelGroup }) => modelGroup === group) ?? card.variants[0]!;
}

/** The one option besides "off", where a model only knows on and off. */
export function switchedOption(options: string[]): string | undefined {
  return options.length === 2 && options.includes("off") ? options.find((option) => option !== "off") : undefined;
}
