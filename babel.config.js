/** Jest loads modules without Node's own loader, which `import()` would need: there it becomes a `require`. */
const importByRequire = () => ({
  pre: (file) => file.set("@babel/plugin-proposal-dynamic-import", true),
});

module.exports = (api) => {
  api.cache(true);
  return { presets: ["babel-preset-expo"], env: { test: { plugins: [importByRequire] } } };
};
