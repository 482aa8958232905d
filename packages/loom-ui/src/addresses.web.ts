// The browser fetches what a style or a shape names, and with it whatever a skin has written into the address.

const NAMES_ADDRESS = /url\((?!["']?#)|src\(|image(-set)?\(|\\/i;

/** Where it looks for one. */
const FETCHES =
  /^(--.*|background|content|cursor|fill|stroke|offset)$|image|mask|filter|path|marker|shape|liststyle|keyframes/i;

/** A number or a plain text. Whatever else stands there could come to name an address later. */
const isHarmless = (value: unknown): boolean =>
  typeof value === "string" ? !NAMES_ADDRESS.test(value) : typeof value !== "object" && typeof value !== "function";

export function withoutAddresses<Value>(value: Value, name?: string): Value;
export function withoutAddresses(value: unknown, name = ""): unknown {
  if (name === "style" && typeof value === "function") {
    return (...states: unknown[]) => withoutAddresses((value as (...given: unknown[]) => unknown)(...states));
  }
  if (name === "children" || typeof value !== "object" || value === null) return value;
  if (Array.isArray(value)) return value.map((one: unknown) => withoutAddresses(one));
  if (Object.getPrototypeOf(value) !== Object.prototype || "$$typeof" in value) return value;
  const open = Object.entries(value).filter(([member, given]) => !FETCHES.test(member) || isHarmless(given));
  return Object.fromEntries(open.map(([member, given]) => [member, withoutAddresses(given, member)]));
}
