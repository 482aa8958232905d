const HIDDEN = "***";

// A secret's value ends at its closing quote or, without quotes, at the next separator. The quotes are escaped where
// JSON lies inside JSON.
const NAMED_SECRET =
  /((?:token|password|secret|api_?key)\\?["']?\s*[=:]\s*)(?:(\\?["'])(?:(?!\2)(?:\\.|[^\\]))*|[^\s"'\\&,;})\]]+)/gi;
const BEARER = /\b(Bearer\s+)[\w.~+/=-]+/gi;

// An error of the database contains the values of the failed query, such as the user's messages or search words. They
// may contain quotes and line breaks, so everything is masked up to the stack trace at the end, or in JSON up to the
// closing quote.
const QUERY_VALUES = /(Failed query: [^]*?\nparams: )[^]*?(?=(?:\n {4}at [^\n]*)*$)/g;
const QUERY_VALUES_IN_JSON = /(Failed query: (?:\\.|[^"\\])*?\\nparams: )(?:\\.|[^"\\])*/g;

/** Logs leave the device, so they must contain neither passwords and tokens nor what users write. */
export function maskSecrets(text: string): string {
  return text
    .replace(QUERY_VALUES_IN_JSON, `$1${HIDDEN}`)
    .replace(QUERY_VALUES, `$1${HIDDEN}`)
    .replace(BEARER, `$1${HIDDEN}`)
    .replace(NAMED_SECRET, (_, name: string, quote = "") => `${name}${quote}${HIDDEN}`);
}
