import * as React from "react";
import * as jsxRuntime from "react/jsx-runtime";
import { projectModuleCapabilities } from "./capabilities";
import { guards } from "./guards";
import * as nodes from "./nodes";
import { textOfError } from "./textOfError";

type Call = (...given: unknown[]) => unknown;
type Props = Record<string, unknown>;
type Change = (member: unknown, name: string) => unknown;

let isInHostsHands = false;

/** Runs a function of a skin within a component of the host, whose hooks aren't the skin's. */
export function withoutHooks<Result>(run: () => Result): Result {
  const before = isInHostsHands;
  isInHostsHands = true;
  try {
    return run();
  } finally {
    isInHostsHands = before;
  }
}

/** Hooks called there would count among the host's own, and take its whole page down. */
const guardHook: Change = (member, name) =>
  /^use[A-Z]/.test(name) && typeof member === "function"
    ? (...given: unknown[]) => {
        if (isInHostsHands) throw new Error(`UI_HOOK: theme 和 layout 不能使用 ${name}；请从它们的参数读取`);
        return (member as Call)(...given);
      }
    : member;

/** The open members of a module. Each is read when it is first asked for: reading loads it. */
function limit(name: string, module: object, change: Change): object {
  const limited = {};
  const { default: hasDefault, ...named } = projectModuleCapabilities[name] ?? {};
  // React's default export is the module itself.
  const isWhole = !hasDefault || name === "react";
  for (const member of [...Object.keys(named), ...(isWhole ? [] : ["default"])]) {
    let known: { value: unknown } | undefined;
    const get = () => (known ??= { value: change((module as Props)[member], member) }).value;
    Object.defineProperty(limited, member, { enumerable: true, get });
  }
  if (!isWhole) Object.defineProperty(limited, "__esModule", { value: true });
  return Object.freeze(limited);
}

/** A record of functions that others use, too. */
const inherit = (value: unknown, changed: Props = {}): unknown =>
  Object.freeze(Object.assign(Object.create(value as object) as Props, changed));

/** A name would bring up any native view, or any tag of the browser's. */
function requireComponent(type: unknown): unknown {
  if (typeof type === "string") throw new TypeError(`UI_PRESENTATION: 作品不能绘制 <${type}>`);
  return type;
}

/** The browser's events lead to the window. */
function closeEvent(event: unknown): unknown {
  for (const one of [event, (event as Props | undefined)?.nativeEvent]) {
    if (typeof one === "object" && one !== null && "view" in one) {
      Object.defineProperty(one, "view", { value: null, configurable: true });
    }
  }
  return event;
}

/**
 * The modules that one skin may load. React's boundaries catch what a skin throws while it is drawn; what its handlers
 * throw is caught here, and told to `onFault`.
 */
export function createSkinModules(modules: Record<string, unknown>, onFault: (fault: string) => void) {
  const guarded = new WeakMap<object, Call>();
  const guardHandler = (handler: Call): Call => {
    const known = guarded.get(handler);
    if (known) return known;
    const safe: Call = (...given) => {
      try {
        return handler(...given.map(closeEvent));
      } catch (error) {
        return onFault(textOfError(error));
      }
    };
    guarded.set(handler, safe).set(safe, safe);
    return safe;
  };

  const guardHandlers = (props: Props): Props => {
    for (const name in props) {
      const value = props[name];
      if (typeof value === "function" && /^on[A-Z]/.test(name)) props[name] = guardHandler(value as Call);
    }
    return props;
  };

  const createsElements =
    (create: Call): Call =>
    (type, props, ...rest) =>
      create(requireComponent(type), guardHandlers(props as Props), ...rest);
  const { jsx, jsxs, Fragment } = jsxRuntime as unknown as { jsx: Call; jsxs: Call; Fragment: unknown };

  /** Animations end when nothing is being drawn. */
  const guardAnimations = (animated: Props): unknown => {
    const begin =
      (name: string): Call =>
      (...given) => {
        const animation = (animated[name] as Call)(...given) as { start: Call };
        const { start } = animation;
        animation.start = (done, ...rest) => start.call(animation, done && guardHandler(done as Call), ...rest);
        return animation;
      };
    const names = ["timing", "spring", "decay", "delay", "sequence", "parallel", "stagger", "loop"];
    const createAnimatedComponent = (component: unknown) =>
      (animated.createAnimatedComponent as Call)(requireComponent(component));
    return inherit(animated, {
      ...Object.fromEntries(names.map((name) => [name, begin(name)])),
      createAnimatedComponent,
    });
  };

  const changes: Record<string, Change> = {
    Animated: (member) => guardAnimations(member as Props),
    createElement:
      (member) =>
      (type: unknown, props: unknown, ...children: unknown[]) =>
        (member as Call)(requireComponent(type), guardHandlers({ ...(guards.plain(props) as Props) }), ...children),
    cloneElement:
      (member) =>
      (element: unknown, props: unknown, ...children: unknown[]) =>
        (member as Call)(element, guardHandlers({ ...(guards.plain(props) as Props) }), ...children),
    Children: (member) => inherit(member),
    StyleSheet: (member) => {
      const { flatten } = member as Record<string, Call>;
      return inherit(member, { flatten: (style: unknown) => guards.plain(flatten!(style)) });
    },
    Easing: (member) => inherit(member),
    PanResponder: (member) => inherit(member),
    PixelRatio: (member) => inherit(member),
    Platform: (member) => {
      const { OS, select, Version } = member as Props;
      return Object.freeze({ OS, select, Version });
    },
  };
  const change: Change = (member, name) => (Object.hasOwn(changes, name) ? changes[name]! : guardHook)(member, name);

  return new Map<string, unknown>([
    ["react", limit("react", React, change)],
    ["react/jsx-runtime", Object.freeze({ jsx: createsElements(jsx), jsxs: createsElements(jsxs), Fragment })],
    ["@ostrel/loom-ui/nodes", nodes],
    ["@ostrel/loom-ui/guards", guards],
    ...Object.entries(modules).map(([name, module]): [string, unknown] => [
      name,
      limit(name, module as object, change),
    ]),
  ]);
}
