import { isReacts } from "./guards";

// A browser requests every address in a style or an SVG shape. A skin could write what it has read into such an address
// and send it out that way, so these values are removed.

type Props = Record<string, unknown>;

const ADDRESS = /url\((?!["']?#)|src\(|image(-set)?\(|\\/i;

/** The style properties and attributes whose value can hold an address. */
const FETCHES =
  /^(--.*|background|content|cursor|offset)$|image|mask|filter|path|marker|shape|liststyle|keyframes|blur/i;

/** The attributes that paint a shape. A text in them can hold an address; animated values are allowed. */
const PAINT = /^(fill|stroke)$/;

/** An animated value can turn into any text later, so it isn't allowed where an address could stand. */
const isHarmless = ([name, value]: [string, unknown]): boolean =>
  typeof value === "string" ? !ADDRESS.test(value) : typeof value !== "object" || !FETCHES.test(name);

export function withoutAddresses(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutAddresses);
  const isData = typeof value === "object" && value !== null && Object.getPrototypeOf(value) === Object.prototype;
  if (!isData || isReacts(value)) return value;
  const members = Object.entries(value).filter(isHarmless);
  return Object.fromEntries(members.map(([name, member]) => [name, withoutAddresses(member)]));
}

/** `give` copies a style, so that the skin can't change it after this check. */
export const attributesWithoutAddresses = (attributes: Props, give: (value: unknown) => unknown): Props =>
  Object.fromEntries(
    Object.entries(attributes)
      .filter((one) => isHarmless(one) || !(FETCHES.test(one[0]) || PAINT.test(one[0])))
      .map(([name, value]) => [name, typeof value === "object" && /styles?$/i.test(name) ? give(value) : value]),
  );
