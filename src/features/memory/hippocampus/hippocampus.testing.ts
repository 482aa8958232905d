import type { CompanionClient } from "@/core/rpc/client";
import { systemClock } from "@/platform/clock";
import { createHippocampus } from ".";

/** A being's hippocampus without its pages; `composer` holds the line that the user is writing. */
export function openHippocampus(beingId: string, client: CompanionClient, clock = systemClock) {
  const composer = { line: "" };
  const hippocampus = createHippocampus({
    beingId,
    clock,
    // Turns a rejected call into an ordinary `failed` answer, so `ask` itself doesn't reject when
    // the client's promise does. The deadline argument is ignored here.
    ask: (call) =>
      call(client).then(
        (data) => ({ kind: "answered" as const, data }),
        (failure: unknown) => ({ kind: "failed" as const, failure }),
      ),
    checkText: () => undefined,
    reachRevision: async () => undefined,
    language: () => "en",
    isEditable: () => true,
    line: { read: () => composer.line, write: (text) => void (composer.line = text) },
    savePoster: async () => "",
    tellElsewhere: () => undefined,
  });
  return { hippocampus, composer };
}
