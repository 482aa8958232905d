/** Returns the entries without this key, or the same object if there is no such key, to avoid a needless render. */
export function withoutKey<Value>(entries: Record<string, Value>, key: string): Record<string, Value> {
  if (!(key in entries)) return entries;
  const { [key]: _removed, ...rest } = entries;
  return rest;
}
