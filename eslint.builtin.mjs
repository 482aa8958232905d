// The built-in look is the first skin: every new skin starts as a copy of it, so it keeps to what skins may do.
// What can be told from a slot without running it (which controls it keeps, on which paths) rests on its plain form.

const imports = (siblings) => [
  "error",
  {
    paths: [
      {
        name: "react-native",
        importNames: ["Dimensions", "useWindowDimensions", "StyleSheet"],
        message: "A slot gets its size from its props or from onLayout, and its styles are plain objects.",
      },
    ],
    patterns: [
      {
        regex: `^(?!(react|react-native|react-native-svg|expo-blur|\\./${siblings})$)`,
        message: "A skin is closed to this module.",
      },
    ],
  },
];

const syntax = [
  ["ImportDeclaration[source.value='react-native'] > ImportNamespaceSpecifier", "Import react-native's parts by name."],
  ["ImportDeclaration[source.value='react-native'] > ImportDefaultSpecifier", "Import react-native's parts by name."],
  ["ExportAllDeclaration, ImportExpression", "Import and export by name."],
  ["ExportNamedDeclaration > FunctionDeclaration[id.name=/^[A-Z]/][params.length!=1]", "A slot takes one parameter."],
  ["ExportNamedDeclaration > FunctionDeclaration[id.name=/^[A-Z]/] > ObjectPattern", "A slot takes its props whole."],
  [
    ":matches(ForStatement, ForInStatement, ForOfStatement, WhileStatement, DoWhileStatement, SwitchStatement, TryStatement, ThrowStatement, LabeledStatement)",
    "A slot is written with return, if, conditional expressions and map.",
  ],
  ["CallExpression[callee.property.name=/^(forEach|reduce|flatMap)$/]", "Draw lists with map."],
  ["VariableDeclaration[kind!='const']", "A slot holds no state."],
  ["JSXAttribute[name.name='className']", "Skins have no utility classes."],
].map(([selector, message]) => ({ selector, message }));

export default [
  {
    files: ["src/slots/builtin/*.{ts,tsx}"],
    ignores: ["**/*.test.*"],
    rules: {
      "no-restricted-imports": imports("\\w+"),
      "no-restricted-syntax": ["error", ...syntax],
      "no-restricted-globals": ["error", "window", "document", "globalThis", "process", "fetch", "require"],
      "@typescript-eslint/ban-ts-comment": ["error", { "ts-expect-error": true }],
    },
  },
  // Skins from before a slot existed get copies of it with these companions, and of no other file.
  {
    files: ["src/slots/builtin/{Phone*,MessageBanner}.tsx"],
    rules: { "no-restricted-imports": imports("(types|appearance|Foundation|Bubble)") },
  },
  {
    files: ["src/slots/builtin/{Foundation,Bubble}.tsx"],
    rules: { "no-restricted-imports": imports("(types|appearance)") },
  },
];
