/** Styles and shapes name no address here; in the browser they do. */
export const withoutAddresses = <Value>(value: Value): Value => value;
