/** How many unseen things a mark tells of. */
export const countBadge = (count: number) => (count > 99 ? "99+" : count > 0 ? String(count) : "");
