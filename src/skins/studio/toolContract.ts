import type { UIDiagnostic } from "@ostrel/loom-ui";

/**
 * What a studio and a device say to each other. Both sides are written against this file: the app, which runs the tools,
 * and the local server, whose designer calls them.
 */
export const STUDIO_PROTOCOL = "10";

type StudioToolContent = { type: "text"; text: string } | { type: "image"; data: string; mimeType: string };

/** The first text is JSON, or a sentence about what went wrong. */
export type StudioToolResult = { content: StudioToolContent[]; isError?: true };

/** Frames from the studio to the device. */
export type StudioRequest =
  | { type: "welcome"; clientId: string }
  | { type: "environment_error" }
  | { type: "editor_open"; requestId: string; sessionId: string }
  | { type: "editor_close"; sessionId: string }
  | { type: "tool_call"; requestId: string; sessionId: string; name: string; arguments?: Record<string, unknown> }
  | { type: "tool_cancel"; requestId: string };

/** Frames from the device to the studio. */
export type StudioAnswer =
  | {
      type: "hello";
      token: string;
      execution: "client";
      studioProtocol: string;
      loomUIVersion: string;
      protocolVersion: string;
      presentationVersion: string;
      screenshot: boolean;
    }
  | { type: "tool_result"; requestId: string; result: StudioToolResult };

/** `oldText` stands in the file exactly once. */
export type FileEdit = { path: string; oldText: string; newText: string };

type Size = { width: number; height: number };
type Shown = { scene: string; state?: string; width?: number; height?: number };

/** Names of slots that a call is about, for the user to read meanwhile. Every tool takes them. */
type About = { components?: string[] };

type ModuleRequest = { name: string; exports?: string[]; paths?: string[] };

/** Each tool with what it takes and what the JSON of its answer holds. */
export type StudioTools = {
  get_context: {
    takes: object;
    gives: {
      entry: string;
      files: { path: string; lines: number }[];
      /** What a skin has to export. */
      exports: string[];
      modules: string[];
      scenes: { id: string; title: string; components?: string[]; states?: { id: string; title: string }[] }[];
      sizes: Size[];
      /** Whether the draft compiles. */
      valid: boolean;
      diagnostics: UIDiagnostic[];
      changedPaths: string[];
    };
  };
  read_files: { takes: { paths: string[] }; gives: { files: { path: string; text: string }[] } };
  /**
   * Changes the draft, and keeps it whether it compiles or not. One that compiles is drawn in every required scene and then
   * becomes the skin's current state; pictures at the device's own size come with the answer.
   */
  edit_files: {
    takes: { edits?: FileEdit[]; write?: { path: string; text: string }[]; remove?: string[] };
    gives: {
      status: "committed" | "compile_failed" | "render_failed";
      diagnostics: UIDiagnostic[];
      changedPaths: string[];
    };
  };
  /** The host's types, where exports are written, and what packages declare: whichever is asked for. */
  describe: {
    takes: { types?: string[]; exports?: string[]; references?: boolean | "transitive"; modules?: ModuleRequest[] };
    gives: { types?: string; exports?: object; modules?: Record<string, object> };
  };
  /** A picture for the designer. */
  get_preview: { takes: Shown; gives: Shown & { image: Size } };
  /** A picture for the user, in the conversation. */
  send_preview: { takes: Shown; gives: Shown & { image: Size } };
  list_assets: { takes: object; gives: { assets: ({ path: string; used: boolean } & Size)[] } };
  read_asset: { takes: { path: string }; gives: { path: string; image: Size } };
  capture_screenshot: { takes: object; gives: { image: Size } };
};

export type StudioToolName = keyof StudioTools;
export type StudioToolArguments<Name extends StudioToolName> = StudioTools[Name]["takes"] & About;
