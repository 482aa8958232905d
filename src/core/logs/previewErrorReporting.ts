type PreviewErrorReporting = { installed: boolean; runtimes: WeakSet<object> };

const REGISTRY = Symbol.for("ostrel.ui.previewErrorReporting");
const registry = globalThis as { [REGISTRY]?: PreviewErrorReporting };
registry[REGISTRY] ??= { installed: false, runtimes: new WeakSet() };

/** Errors of skin previews are shown where they happen and reported to no one. */
export function installPreviewErrorReporting(): void {}

export function registerPreviewRuntime(_runtime: object): void {}
