const DECIMAL = /^\d+$/;

/**
 * Server ids are 64-bit integers written as decimal texts: too large for a number and wrong to compare as text.
 * Ids that aren't decimal (local ones such as "pending-…") come after every server id, in text order.
 */
export function compareIds(a: string, b: string): number {
  if (a === b) return 0;
  const [aIsDecimal, bIsDecimal] = [DECIMAL.test(a), DECIMAL.test(b)];
  if (aIsDecimal && bIsDecimal) {
    const difference = BigInt(a) - BigInt(b);
    return difference < 0n ? -1 : difference > 0n ? 1 : 0;
  }
  if (aIsDecimal !== bIsDecimal) return aIsDecimal ? -1 : 1;
  return a < b ? -1 : 1;
}

export function isNewerId(id: string, than: string): boolean {
  return compareIds(id, than) > 0;
}
