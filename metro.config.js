const { readFileSync } = require("node:fs");
const { getDefaultConfig } = require("expo/metro-config");
const { withUniwindConfig } = require("uniwind/metro");
const ensureTypeLibrary = require("./scripts/ensure-type-library");

ensureTypeLibrary();

const config = getDefaultConfig(__dirname);
// The browser's SQLite is a WebAssembly file, and the compiler of skins a script that is fetched when it is needed.
config.resolver.assetExts.push("wasm", "script");

// Metro keeps the app configuration with what it has built; a changed version must not stay stale.
config.cacheVersion += readFileSync(`${__dirname}/app.config.ts`, "utf8");

module.exports = withUniwindConfig(config, { cssEntryFile: "./src/global.css", dtsFile: "./src/uniwind-types.d.ts" });
