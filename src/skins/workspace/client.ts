import type { UISkin } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { SkinRecord } from "./state";

export const skinFromProto = ({ id, name, projectJson, revision, valid, updatedAt }: UISkin): SkinRecord => ({
  id,
  name,
  projectJson,
  revision: String(revision),
  valid,
  updatedAt: Number(updatedAt),
});
