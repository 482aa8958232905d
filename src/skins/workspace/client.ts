import { getCompanionClient, type CompanionClient } from "@/core/rpc/client";
import type { UISkin } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useAppStore } from "@/session/store";
import type { SkinRecord } from "./state";

export function skinClient(): CompanionClient {
  const { accessToken } = useAppStore.getState();
  if (!accessToken) throw new Error("skin authentication required");
  return getCompanionClient({ accessToken });
}

export const skinFromProto = ({ id, name, projectJson, revision, valid, updatedAt }: UISkin): SkinRecord => ({
  id,
  name,
  projectJson,
  revision: String(revision),
  valid,
  updatedAt: Number(updatedAt),
});
