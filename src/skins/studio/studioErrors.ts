import type { UIDiagnostic } from "@ostrel/loom-ui";
import { textOfFailure } from "@/core/shared/text";

export { PreviewRenderError } from "../builds/previewRenderError";

type PreviewTarget = { scene?: string; state?: string; viewport?: { width: number; height: number } };

/** No picture can be made, for a reason that lies outside the skin. */
export class PreviewOperationError extends Error {
  readonly phase = "render";
  constructor(
    cause: unknown,
    readonly target: PreviewTarget = {},
  ) {
    super(textOfFailure(cause), { cause });
  }
}

/** The stored skin has moved on under the session: trying again would overwrite someone's work. */
export class StudioConflictError extends Error {}

/** What the designer reads when something goes wrong. */
export const studioMessages = {
  studioConfig: "UI_STUDIO_CONFIG: 须指定一个带有工程的展示面",
  session: "UI_SESSION: 缺少会话编号",
  cancelledLoad: "UI_CANCELLED: 会话已关闭，工程未载入",
  loadFailed: "UI_LOAD_FAILED: 工程载入失败，请重新打开会话",
  cancelledRead: "UI_CANCELLED: 读取已取消",
  previewUnavailable: "UI_PREVIEW_UNAVAILABLE: 此设备不能生成预览",
  scene: "UI_PREVIEW: 场景不存在，请从 get_context 的 scenes 中选择",
  previewState: "UI_PREVIEW: 此场景没有这个状态",
  size: "UI_PREVIEW: 宽高须为正整数，尺寸列表须有 1 至 3 项",
  cancelledPreview: "UI_CANCELLED: 预览已取消",
  cancelledSession: "UI_CANCELLED: 操作已取消",
  environment: "UI_ENVIRONMENT: 设备环境暂时不可用，操作未完成",
  cancelledApply: "UI_CANCELLED: 已停止等待应用结果",
  changedApply: "UI_APPLY_CHANGED: 等待期间换上了另一个版本",
  waitingMount: "作品已送达，页面打开后显示",
  waitingInteraction: "作品已送达，用户当前操作结束后显示",
  waitingTimeout: "作品已送达，仍在等待显示",
  module: "UI_TYPES: 工程或设备不提供这个模块",
  conflict: "UI_CONFLICT: 作品已在别处更新，请重新读取后再修改",
  screenshot: "UI_SCREENSHOT: 此会话不能截取屏幕，请使用 get_preview",
  tool: "UI_TOOL: 没有这个工具",
  noFile: "UI_FILE: 工程中没有这个文件：",
  noAsset: "UI_ASSET: 工程中没有这张图片：",
  noChange: "UI_EDIT: 请给出 edits、write 或 remove",
  delivery: "UI_PREVIEW: 此会话不向用户发送图片",
};

const patchFailures = {
  missing: "文件不存在",
  invalid: "oldText 须为非空文本，newText 须为文本",
  unmatched: "文件中找不到 oldText",
  ambiguous: "oldText 在文件中出现了不止一次，请带上更多上下文",
};

export const mcpMessage = {
  render: (error?: string) => `UI_RENDER: 作品未能显示，已恢复之前的外观。${error ?? ""}`,
  types: (key: string) => `UI_TYPES: ${key} 须为文本列表`,
  patch: (path: string, number: number, kind: keyof typeof patchFailures) =>
    `UI_EDIT: 第 ${number} 处修改（${path}）未应用：${patchFailures[kind]}`,
};

export const diagnosticsText = (diagnostics: UIDiagnostic[]) => diagnostics.map(({ message }) => message).join("\n");
