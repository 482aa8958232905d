// A phone loads nothing from an address in a style or an SVG shape, so nothing is removed here. A browser does: see
// addresses.web.ts.

export const withoutAddresses = (value: unknown): unknown => value;
export const attributesWithoutAddresses = (
  attributes: Record<string, unknown>,
  _give: (value: unknown) => unknown,
): Record<string, unknown> => attributes;
