import type { OstrelBridgeConnection } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useClientSettings } from "@/core/settings/clientSettings";

export type Terminal = Pick<OstrelBridgeConnection, "id" | "agentName" | "terminalLabel">;

export const terminalName = ({ agentName, terminalLabel }: Terminal) =>
  [agentName, terminalLabel].filter(Boolean).join(" · ");

/** A server that relays prompts names both templates; only then can they be edited. */
export const useOffersPrompts = () =>
  useClientSettings(({ values: { ostrelBridgePrompts: prompts } }) => Boolean(prompts?.codex && prompts.mcp));
