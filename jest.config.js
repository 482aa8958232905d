const transform = {
  "^.+\\.[jt]sx?$": ["babel-jest", { configFile: "./babel.config.js", caller: { name: "metro", platform: "android" } }],
};
const shared = {
  moduleNameMapper: { "^@/(.*)$": "<rootDir>/src/$1" },
  testPathIgnorePatterns: ["/node_modules/", "/e2e/", "/dist/", "/android/"],
};

module.exports = {
  projects: [
    {
      ...shared,
      displayName: "node",
      testEnvironment: "node",
      testMatch: ["<rootDir>/{src,server,packages,scripts}/**/*.test.ts"],
      // Modules that draw nothing run on Node; where one touches the device, its twin `x.node.ts` stands in.
      moduleFileExtensions: ["node.ts", "ts", "tsx", "js", "jsx", "json", "node"],
      transform,
      transformIgnorePatterns: [
        "/node_modules/(?!(mdast-util|micromark|unist|decode-named|character-entities|ccount|escape-string|markdown-table|longest-streak|zwitch|devlop|expo-modules-core))",
      ],
    },
    {
      ...shared,
      displayName: "ui",
      preset: "jest-expo/android",
      moduleFileExtensions: ["node.ts", "node.tsx", "ts", "tsx", "js", "jsx", "json", "node"],
      testMatch: ["<rootDir>/{src,packages}/**/*.test.tsx"],
    },
  ],
};
