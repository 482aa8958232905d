import importX from "eslint-plugin-import-x";
import reactHooks from "eslint-plugin-react-hooks";
import tseslint from "typescript-eslint";
import builtin from "./eslint.builtin.mjs";

// Imports go one way: routes → features → presentation → data and core → platform.
const features = "src/{chat,messages,account,beings,hippocampus,phone,skins,theater,growth,settings,features}/**";
const presentation = "src/presentation/**";
const routes = "src/routes/**";
const oneWay = [
  { target: "src/platform/**", from: ["src/core/**", "src/data/**", presentation, features, routes] },
  { target: "src/core/!(startup|navigation)/**", from: [presentation, features, routes] },
  { target: "src/data/**", from: [presentation, features, routes] },
  { target: presentation, from: [features, routes] },
  { target: features, from: [routes] },
  { target: "packages/**", from: ["src/**"] },
  { target: "src/**", from: ["server/**", "e2e/**", "scripts/**"] },
];

export default tseslint.config(
  {
    ignores: [
      "node_modules/**",
      "dist/**",
      "android/**",
      ".expo/**",
      "src/core/rpc/gen/**",
      "**/*.generated.ts",
      "**/*.d.ts",
      "test-results/**",
      "playwright-report/**",
    ],
  },
  ...tseslint.configs.recommended,
  {
    plugins: { "import-x": importX, "react-hooks": reactHooks },
    settings: { "import-x/resolver": { typescript: true, node: true } },
    rules: {
      "import-x/order": [
        "error",
        {
          groups: ["builtin", "external", "internal", "parent", "sibling", "index"],
          pathGroups: [
            { pattern: "@ostrel/**", group: "external" },
            { pattern: "@/**", group: "internal" },
          ],
          "newlines-between": "never",
          alphabetize: { order: "asc", caseInsensitive: true },
        },
      ],
      "import-x/no-duplicates": ["error", { "prefer-inline": true }],
      "import-x/no-cycle": ["error", { ignoreExternal: true }],
      "import-x/no-restricted-paths": ["error", { zones: oneWay }],
      "react-hooks/rules-of-hooks": "error",
      "react-hooks/exhaustive-deps": "error",
      "@typescript-eslint/consistent-type-imports": ["error", { disallowTypeAnnotations: false }],
      "@typescript-eslint/no-unused-vars": [
        "error",
        { argsIgnorePattern: "^_", varsIgnorePattern: "^_", ignoreRestSiblings: true },
      ],
    },
  },
  { files: ["**/*.js"], rules: { "@typescript-eslint/no-require-imports": "off" } },
  { files: ["**/*.test.ts", "**/*.test.tsx"], rules: { "import-x/no-restricted-paths": "off" } },
  ...builtin,
);
