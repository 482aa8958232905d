import type { OstrelBridgeConnection } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useClientSettings } from "@/core/settings/clientSettings";

export type Terminal = Pick<OstrelBridgeConnection, "id" | "agentName" | "terminalLabel">;

export const terminalName = ({ agentName, terminalLabel }: Terminal) =>
  [agentName, terminalLabel].filter(Boolean).join(" · ");

/** Prompts can only be edited if the server sends both templates. Older servers don't relay prompts. */
export const useOffersPrompts = () =>
  useClientSettings(({ values: { ostrelBridgePrompts: prompts } }) => Boolean(prompts?.codex && prompts.mcp));
