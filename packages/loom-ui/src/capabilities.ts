type Role = "container" | "decoration" | "utility" | "node";

const members = (role: Role, names: string) => Object.fromEntries(names.split(" ").map((name) => [name, role]));

/**
 * What a skin may import, and what each part is for. "default" is a module's default export. The compiler refuses the
 * rest, and a running skin doesn't find it.
 */
export const projectModuleCapabilities: Record<string, Record<string, Role>> = {
  react: {
    ...members("container", "Fragment"),
    ...members(
      "utility",
      "default useState useReducer useMemo useCallback useRef useEffect useLayoutEffect useContext useId",
    ),
    ...members("utility", "createContext createElement cloneElement isValidElement memo forwardRef Children"),
  },
  "react-native": {
    ...members("container", "View Text Pressable ScrollView TouchableOpacity TouchableHighlight"),
    ...members("decoration", "Image ActivityIndicator"),
    ...members("utility", "StyleSheet Animated Easing PanResponder"),
    ...members("utility", "Platform PixelRatio processColor useColorScheme"),
  },
  "@ostrel/loom-ui/nodes": members("node", "UINode"),
  "react-native-svg": {
    ...members("decoration", "default Svg Path Circle Rect Ellipse Line Polyline Polygon G Defs LinearGradient"),
    ...members("decoration", "RadialGradient Stop ClipPath Mask Text TSpan Pattern"),
  },
  "expo-blur": members("container", "BlurView"),
};

const names = (text: string) => text.split(" ");

/** Some of these imports are objects that the whole app shares. A skin may use only these members of them. */
export const objectCapabilities: Record<string, string[]> = {
  Children: names("map forEach count only toArray"),
  StyleSheet: names("create compose flatten hairlineWidth absoluteFill"),
  Animated: [
    ...names("View Text Image ScrollView createAnimatedComponent Value ValueXY Color event"),
    ...names("timing spring decay delay sequence parallel stagger loop"),
    ...names("add subtract divide multiply modulo diffClamp"),
  ],
  Easing: [
    ...names("step0 step1 linear ease quad cubic poly sin circle exp elastic back bounce bezier"),
    ...names("in out inOut"),
  ],
  PanResponder: ["create"],
  PixelRatio: names("get getFontScale getPixelSizeForLayoutSize roundToNearestPixel"),
  Platform: names("OS Version select"),
};

/**
 * Members that lead from a value to the JavaScript engine, or from a view to the page around it. No skin may read or
 * write them, however it spells the name. Names that begin with "_" are closed, too: React keeps its own records there.
 * A class with `isReactComponent` would get records from React that the whole app shares.
 */
const closedMembers = new Set([
  ...names("constructor prototype caller callee arguments $$typeof isReactComponent"),
  ...names("setNativeProps parentNode parentElement offsetParent ownerDocument defaultView getRootNode childNodes"),
  ...names("firstChild lastChild nextSibling previousSibling textContent innerHTML outerHTML"),
  ...names("firstElementChild lastElementChild nextElementSibling previousElementSibling"),
]);

export const isClosedMember = (name: string): boolean => name.startsWith("_") || closedMembers.has(name);
