import { randomBytes } from "node:crypto";
import { toBase64 } from "./toBase64";

test("bytes of any number are written as the standard says", () => {
  for (const length of [0, 1, 2, 3, 8189, 8190, 8191, 50_000]) {
    const bytes = randomBytes(length);
    expect(toBase64.call(bytes)).toBe(bytes.toString("base64"));
    expect(toBase64.call(bytes, { alphabet: "base64url", omitPadding: true })).toBe(bytes.toString("base64url"));
  }
});
