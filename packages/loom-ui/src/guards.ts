import { isClosedMember } from "./capabilities";

// A skin runs in the app's own JavaScript engine and shares its objects. The compiler refuses every forbidden access
// that it can see in the source. Where that depends on values at run time, it writes one of these guards into the skin.

const refuse = (what: string): never => {
  throw new TypeError(`UI_PRESENTATION: ${what}`);
};

/**
 * A text that a skin parses can give an object members of any name, but only with texts and data in them. So the kind of
 * the member counts, too.
 */
const has = (value: object, name: string, kind: "symbol" | "function"): boolean =>
  typeof (value as Record<string, unknown>)[name] === kind;

/** True for React elements, and for components that aren't functions, such as those made by `memo`. */
export const isReacts = (value: object): boolean => has(value, "$$typeof", "symbol");

/** True for React Native's animated values, their events, and its animations. */
export const isAnimated = (value: object): boolean =>
  has(value, "__attach", "function") || has(value, "__getNativeAnimationConfig", "function");

const isComponent = (value: unknown): boolean =>
  typeof value === "function" || (typeof value === "object" && value !== null && isReacts(value));

/**
 * Checks the key of `value[key]`. The key is turned into a text only once: an object could give another text the second
 * time.
 */
function key(value: unknown): unknown {
  if (typeof value === "number" || typeof value === "symbol") return value;
  const name = String(value);
  return isClosedMember(name) ? refuse(`作品不能使用成员 ${name}`) : name;
}

/**
 * Checks the object that a skin wants to change. Functions and components are shared with the whole app, and React
 * Native calls the methods of animated values.
 */
const own = (target: unknown): unknown =>
  isComponent(target) || (typeof target === "object" && target !== null && isAnimated(target))
    ? refuse("作品不能修改函数、组件或动画值")
    : target;

/** Checks the object that a skin copies into a new one. A copied React element could pretend to be another one. */
const plain = (source: unknown): unknown =>
  typeof source === "object" && isComponent(source) ? refuse("作品不能复制 React 元素；请使用 cloneElement") : source;

/** An object with the same members, which nobody can change. */
const readOnly = <Value extends object>(value: Value): Value => Object.freeze(Object.create(value) as Value);

const open = <Entry>(entries: [string, Entry][]): [string, Entry][] =>
  entries.filter(([name]) => !isClosedMember(name));

const SkinObject = Object.freeze({
  keys: Object.keys,
  values: (value: object) => open(Object.entries(value)).map(([, member]: [string, unknown]) => member),
  entries: (value: object) => open(Object.entries(value)),
  fromEntries: (entries: Iterable<[string, unknown]>) => Object.fromEntries([...entries].map(([n, v]) => [key(n), v])),
  assign: (target: object, ...sources: unknown[]) => Object.assign(own(target) as object, ...sources.map(plain)),
  freeze: (value: object) => Object.freeze(own(value)),
  is: Object.is,
  hasOwn: Object.hasOwn,
});

type Replacer = (this: unknown, name: string, value: unknown) => unknown;

const SkinJSON = Object.freeze({
  /** A reviver could put any value into the result, and replace any member of it. */
  parse: (text: string, reviver?: unknown): unknown =>
    reviver === undefined ? JSON.parse(text) : refuse("JSON.parse 只接受文本"),
  stringify(value: unknown, replacer?: Replacer | string[], space?: string | number) {
    const names = Array.isArray(replacer) ? new Set(replacer.map(String)) : undefined;
    const visible: Replacer = function (name, member) {
      if (isClosedMember(name)) return undefined;
      if (names) return name === "" || Array.isArray(this) || names.has(name) ? member : undefined;
      return typeof replacer === "function" ? replacer.call(this, name, member) : member;
    };
    return JSON.stringify(value, visible as never, space);
  },
});

// eslint-disable-next-line no-restricted-properties -- Nothing here formats a date.
const { NumberFormat, DateTimeFormat, Collator } = Intl;

/** The only parts of `Intl` that the phone's engine has. */
const SkinIntl = Object.freeze({ NumberFormat, DateTimeFormat, Collator });

const writes =
  "log info warn error debug trace assert dir table group groupCollapsed groupEnd time timeLog timeEnd count";

/**
 * A skin's console output is dropped: the app's log is attached to the letters that users write to the app's makers.
 */
const SkinConsole = Object.freeze(Object.fromEntries(writes.split(" ").map((name) => [name, () => undefined])));

/** What compiled skins find under the name `__skin`. */
export const guards = Object.freeze({
  key,
  own,
  plain,
  Object: SkinObject,
  JSON: SkinJSON,
  Math: readOnly(Math),
  Intl: SkinIntl,
  console: SkinConsole,
});

/** The globals that a skin gets through `guards`, in place of the engine's own. */
export const guardedGlobals = ["Object", "JSON", "Math", "Intl", "console"];
