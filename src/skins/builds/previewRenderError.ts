import type { UIDiagnostic } from "@ostrel/loom-ui";

/** The skin itself can't be read, compiled or drawn: trying again would change nothing. */
export class PreviewRenderError extends Error {
  constructor(readonly diagnostics: UIDiagnostic[]) {
    super("UI_RENDER");
  }
}
