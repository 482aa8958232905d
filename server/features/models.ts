/*
 * Works out which model a being answers with and stores the user's choice. The assistant's choice
 * lives in the account's client settings, every other being's in its own record, so reading and
 * writing both split on `isAssistant` and have to agree on where the choice is kept. Names, prices
 * and default reasoning come from the catalog.
 */
import type { Account } from "../account";
import type { Companion } from "../companion";
import { refusal, type Feature } from "../feature";
import type { BeingRecord } from "../records";
import { isAssistant, requireBeing } from "./beings";
import { publishSettings, settingsFor } from "./clientSettings";
import { models } from "./modelCatalog";

/** The assistant's model until the user chooses one. */
const GLOBAL_MODEL = "lumen-3";

/** The model that a being answers with. The assistant's choice is a setting of its account. */
export function chosenModel(server: Companion, account: Account, being: BeingRecord) {
  const setting = isAssistant(being) ? settingsFor(server, account).assistantModel : undefined;
  const id = setting ? setting.modelId || GLOBAL_MODEL : being.model_id;
  // An id that the catalog lacks is still returned, but with an empty name and price.
  const model = models.find((entry) => entry.id === id);
  const reasoning = (setting ? setting.reasoningOption : being.reasoning_option) || model?.reasoningDefaultOption || "";
  return {
    id: id ?? "",
    name: model?.displayName ?? "",
    price: model?.userOutputPricePerMillion ?? "",
    reasoning,
  };
}

export const modelChoice: Feature = {
  calls: {
    updateBeingModelOptions(request, { server, account }) {
      const { beingId, modelId, reasoningEnabled, reasoningOption, qualityEnabled } = request;
      const being = requireBeing(account, beingId);
      // Only the assistant may send an empty model id: it is stored as it is, and `chosenModel`
      // then reads it as `GLOBAL_MODEL`. For other beings, an empty id has to pass the catalog
      // check.
      const mayFollow = isAssistant(being) && !modelId;
      if (!mayFollow && !models.some(({ id }) => id === modelId)) throw refusal("model.unavailable");
      if (isAssistant(being)) {
        publishSettings(server, { assistantModel: { modelId, reasoningOption } }, account);
        return { requiredRevision: BigInt(account.ledger.revision) };
      }
      const changed: BeingRecord = {
        ...being,
        model_id: modelId,
        reasoning_enabled: reasoningEnabled,
        reasoning_option: reasoningOption,
        quality_enabled: qualityEnabled,
      };
      return { requiredRevision: account.change((write) => write.put("beings", changed)) };
    },
  },
};
