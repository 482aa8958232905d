/** The text of a badge with a number of unseen items; empty for none. */
export const countBadge = (count: number) => (count > 99 ? "99+" : count > 0 ? String(count) : "");
