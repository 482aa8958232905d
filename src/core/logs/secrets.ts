const HIDDEN = "***";

// The value goes to the end of its quotes, which may be escaped where JSON lies inside JSON, or to the next separator.
const NAMED_SECRET =
  /((?:token|password|secret|api_?key)\\?["']?\s*[=:]\s*)(?:(\\?["'])(?:(?!\2)(?:\\.|[^\\]))*|[^\s"'\\&,;})\]]+)/gi;
const BEARER = /\b(Bearer\s+)[\w.~+/=-]+/gi;

// The database names the values of a query that failed: words that the user wrote, or was looking for. They may hold
// quotes and lines of their own, so only what is certainly none of them stays: the calls at the end, or in JSON whatever
// follows the closing quote.
const QUERY_VALUES = /(Failed query: [^]*?\nparams: )[^]*?(?=(?:\n {4}at [^\n]*)*$)/g;
const QUERY_VALUES_IN_JSON = /(Failed query: (?:\\.|[^"\\])*?\\nparams: )(?:\\.|[^"\\])*/g;

/** Logs leave the device, so neither what opens an account nor what people write may get into them. */
export function maskSecrets(text: string): string {
  return text
    .replace(QUERY_VALUES_IN_JSON, `$1${HIDDEN}`)
    .replace(QUERY_VALUES, `$1${HIDDEN}`)
    .replace(BEARER, `$1${HIDDEN}`)
    .replace(NAMED_SECRET, (_, name: string, quote = "") => `${name}${quote}${HIDDEN}`);
}
