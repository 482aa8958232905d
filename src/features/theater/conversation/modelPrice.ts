const SIGNS: Record<string, string> = { CNY: "¥", RMB: "¥", USD: "$" };

/** What a million tokens cost, as published: the amount is never parsed or rounded. */
export function formatModelPrice(
  amount: string,
  currency: string,
  unavailable: string,
  resonance?: (amount: string) => string,
): string {
  const price = amount.trim();
  if (!price) return unavailable;
  const code = currency.trim().toUpperCase();
  if (code === "RESONANCE" && resonance) return resonance(price);
  return `${SIGNS[code] ?? currency}${price}/M`;
}
