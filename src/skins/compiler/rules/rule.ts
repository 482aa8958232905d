import type { UIDiagnostic } from "@ostrel/loom-ui";
import type ts from "typescript";
import { finding } from "../report";
import type { TypeScript } from "../types";

export type RuleInput = {
  ts: TypeScript;
  program: ts.Program;
  /** The project's TypeScript files, in the order of their paths. */
  files: ts.SourceFile[];
  /** Rules add what they find. */
  diagnostics: UIDiagnostic[];
};

const CLOSED = "展示工程只能使用公开的 UI 能力；网络、业务模块、动态执行和环境对象不向作品开放。";

/** What a skin can use in place of something that is closed to it. */
const advice: [names: RegExp, advice: string][] = [
  [/^(set|clear)(Timeout|Interval|Immediate)$|^(request|cancel)AnimationFrame$/, "动态效果使用 Animated。"],
  [/^(fetch|XMLHttpRequest|WebSocket|EventSource)$/, "内容使用宿主传入的 props，图片使用 assets 素材。"],
  [/^(window|document|screen|innerWidth|innerHeight|matchMedia)$/, "尺寸使用 ui.width、ui.height 或 onLayout。"],
  [/^Intl\./, "手机的引擎没有这项功能。"],
  [/^(Modal|StatusBar|KeyboardAvoidingView|Alert)$/, "弹层和系统栏由宿主绘制。"],
  [/^(FlatList|SectionList|VirtualizedList)$/, "列表使用完整数组的 map，滚动使用 ScrollView。"],
  [/^(TextInput|Switch|Button)$/, "输入框使用宿主传入的组件，按钮和开关使用 Pressable。"],
  [/^ImageBackground$/, "使用 Image 和绝对定位。"],
  [/^https?:/, "图片使用 assets 素材。"],
  [/^_/, "以下划线开头的成员属于引擎；作品自己的数据请换一个名称。"],
];

/** A finding about something that isn't made for skins. */
export function closedFinding(node: ts.Node, name?: string): UIDiagnostic {
  const [, instead = ""] = advice.find(([names]) => name && names.test(name)) ?? [];
  return finding(node, "UI_PRESENTATION", name ? `${CLOSED}当前使用了 ${name}。${instead}` : CLOSED);
}
