import type { CompanionClient } from "@/core/rpc/client";
import { LONG_PATIENCE_MS } from "@/core/shared/deadline";
import type { BeingInput } from "@/session/beings";
import { useLandWithBeing } from "@/session/newBeing";
import { outcomeOf } from "@/session/saving";
import { useAppStore } from "@/session/store";
import type { useForm } from "@/ui/page";

/** Makes a being of what a form holds, and lands with them. Whoever has left the page meanwhile stays where they are. */
export function useBeingCreation({ save }: Pick<ReturnType<typeof useForm>, "save">, source?: string) {
  const land = useLandWithBeing(source);
  return (input: BeingInput | (() => Promise<BeingInput>), onCreated?: () => void) => {
    let beingId: string | null = null;
    const run = (client: CompanionClient) =>
      outcomeOf(client, async (job) => {
        const being = typeof input === "function" ? await input() : input;
        beingId = await useAppStore.getState().createBeing(being, job);
        if (beingId !== null) onCreated?.();
        return beingId;
      });
    const onSaved = () => void (beingId !== null && land(beingId));
    return save(run, "errors.operations.createBeingFailed", { patienceMs: LONG_PATIENCE_MS, onSaved });
  };
}
