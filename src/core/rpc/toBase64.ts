/**
 * The standard's `Uint8Array.prototype.toBase64`, for engines that lack it. The protocol library looks for it while it
 * loads, so this module must come before; the library's own way holds up the app for seconds when a file of 20 MB is
 * sent.
 */
type Options = { alphabet?: "base64" | "base64url"; omitPadding?: boolean };

// Whole groups of three bytes, or padding would end up in the middle; few enough to pass as arguments.
const CHUNK_BYTES = 8190;

export function toBase64(this: Uint8Array, { alphabet = "base64", omitPadding = false }: Options = {}): string {
  const parts: string[] = [];
  for (let start = 0; start < this.length; start += CHUNK_BYTES) {
    // Not spread: the phone's engine would step through the bytes one by one, which takes many times as long.
    parts.push(btoa(Reflect.apply(String.fromCharCode, null, this.subarray(start, start + CHUNK_BYTES))));
  }
  const text = parts.join("");
  const padded = omitPadding ? text.replace(/=+$/, "") : text;
  return alphabet === "base64url" ? padded.replace(/\+/g, "-").replace(/\//g, "_") : padded;
}

if (!("toBase64" in Uint8Array.prototype)) {
  Object.defineProperty(Uint8Array.prototype, "toBase64", { value: toBase64, configurable: true, writable: true });
}
