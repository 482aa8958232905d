/** The entries less one; the same object when it isn't there, so that nobody redraws for nothing. */
export function withoutKey<Value>(entries: Record<string, Value>, key: string): Record<string, Value> {
  if (!(key in entries)) return entries;
  const { [key]: _removed, ...rest } = entries;
  return rest;
}
