const HIDDEN = "***";

// The value goes to the end of its quotes, which may be escaped where JSON lies inside JSON, or to the next separator.
const NAMED_SECRET =
  /((?:token|password|secret|api_?key)\\?["']?\s*[=:]\s*)(?:(\\?["'])(?:(?!\2)(?:\\.|[^\\]))*|[^\s"'\\&,;})\]]+)/gi;
const BEARER = /\b(Bearer\s+)[\w.~+/=-]+/gi;

/** The database names the values of a query that failed: words that the user wrote, or was looking for. */
const QUERY_VALUES = /(Failed query: [^]*?params: )[^]*?(?=\n\s+at |(?<!\\)"[,}\]]|$)/g;

/** Logs leave the device, so neither what opens an account nor what people write may get into them. */
export function maskSecrets(text: string): string {
  return text
    .replace(QUERY_VALUES, `$1${HIDDEN}`)
    .replace(BEARER, `$1${HIDDEN}`)
    .replace(NAMED_SECRET, (_, name: string, quote = "") => `${name}${quote}${HIDDEN}`);
}
