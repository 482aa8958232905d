// Styles and shapes lead to no address on a phone; in the browser they do.

export const withoutAddresses = (value: unknown): unknown => value;
export const attributesWithoutAddresses = (attributes: Record<string, unknown>): Record<string, unknown> => attributes;
