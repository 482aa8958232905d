const HIDDEN = "***";

// The value goes to the end of its quotes, which may be escaped where JSON lies inside JSON, or to the next separator.
const NAMED_SECRET =
  /((?:token|password|secret|api_?key)\\?["']?\s*[=:]\s*)(?:(\\?["'])(?:(?!\2)(?:\\.|[^\\]))*|[^\s"'\\&,;})\]]+)/gi;
const BEARER = /\b(Bearer\s+)[\w.~+/=-]+/gi;

/** Logs leave the device, so what opens an account must never get into them. */
export function maskSecrets(text: string): string {
  return text
    .replace(BEARER, `$1${HIDDEN}`)
    .replace(NAMED_SECRET, (_, name: string, quote = "") => `${name}${quote}${HIDDEN}`);
}
