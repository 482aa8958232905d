import { CryptoDigestAlgorithm, digest, randomUUID } from "expo-crypto";

export { base64Decode as fromBase64, base64Encode as toBase64 } from "@bufbuild/protobuf/wire";
export { randomUUID };

/** Lower-case hexadecimal. */
export async function sha256(bytes: Uint8Array): Promise<string> {
  const hash = await digest(CryptoDigestAlgorithm.SHA256, bytes as Uint8Array<ArrayBuffer>);
  return Array.from(new Uint8Array(hash), (byte) => byte.toString(16).padStart(2, "0")).join("");
}
