// The browser fetches what a style or a shape names, and with it whatever a skin has written into the address.

type Props = Record<string, unknown>;

const ADDRESS = /url\((?!["']?#)|src\(|image(-set)?\(|\\/i;

/** Where a style leads to one. */
const FETCHES =
  /^(--.*|background|content|cursor|offset)$|image|mask|filter|path|marker|shape|liststyle|keyframes|blur/i;

/** What a shape is painted with may be animated, too. */
const PAINT = /^(fill|stroke)$/;

/** Animated values are no texts, but can come to be one. */
const isHarmless = ([name, value]: [string, unknown]): boolean =>
  typeof value === "string" ? !ADDRESS.test(value) : typeof value !== "object" || !FETCHES.test(name);

export function withoutAddresses(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutAddresses);
  const isData = typeof value === "object" && value !== null && Object.getPrototypeOf(value) === Object.prototype;
  if (!isData || "$$typeof" in value) return value;
  const members = Object.entries(value).filter(isHarmless);
  return Object.fromEntries(members.map(([name, member]) => [name, withoutAddresses(member)]));
}

export const attributesWithoutAddresses = (attributes: Props): Props =>
  Object.fromEntries(
    Object.entries(attributes)
      .filter((one) => isHarmless(one) || !(FETCHES.test(one[0]) || PAINT.test(one[0])))
      .map(([name, value]) => [name, /styles?$/i.test(name) ? withoutAddresses(value) : value]),
  );
