import { createHash } from "node:crypto";

export { base64Decode as fromBase64, base64Encode as toBase64 } from "@bufbuild/protobuf/wire";
export { randomUUID } from "node:crypto";

export async function sha256(bytes: Uint8Array): Promise<string> {
  return createHash("sha256").update(bytes).digest("hex");
}
