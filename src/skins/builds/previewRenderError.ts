import type { UIDiagnostic } from "@ostrel/loom-ui";

/** The skin itself can't be read, compiled or drawn, so another try would fail in the same way. */
export class PreviewRenderError extends Error {
  constructor(readonly diagnostics: UIDiagnostic[]) {
    super("UI_RENDER");
  }
}
