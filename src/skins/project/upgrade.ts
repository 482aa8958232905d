import type { UIProject } from "@ostrel/loom-ui";
import { chatDefinition } from "@/slots/runtime/chatDefinition";

/** The file that says for which contract a project was written. */
export const skinFormatPath = "ostrel-skin-format.json";

const phoneComponents = [
  "PhoneList",
  "PhoneMessage",
  "PhonePanel",
  "PhoneProfile",
  "PhoneHeader",
  "PhoneTabBar",
  "PhonePanelItem",
  "MessageBanner",
  "PhoneConversationHeader",
  "PhoneComposer",
  "PhoneAccount",
  "PhoneModeSwitch",
];

/** The components that each earlier format lacks; projects without a marker lack them all. */
const missingComponents = {
  2: ["PhoneHeader", "PhoneTabBar", ...phoneComponents.slice(7)],
  3: phoneComponents.slice(8),
  4: [],
};

/** The built-in look's own source. */
const builtinProject = () => chatDefinition.surfaces.chat!.project!.source!;

const PAGES_BEFORE = `export type PresentationPage = "chat" | "phone-list" | "phone-conversation" | "phone-me" | "notification";`;
const PAGES_NOW = PAGES_BEFORE.replace(";", ` | "product";`);

type Files = Record<string, string>;

function freeFolder(files: Files, name: string): string {
  const isTaken = (folder: string) =>
    Object.keys(files).some((path) => path === folder || path.startsWith(`${folder}/`));
  let folder = name;
  for (let number = 2; isTaken(folder); number++) folder = `${name}-${number}`;
  return folder;
}

function copyBuiltin(files: Files, folder: string, names: string[]): void {
  const builtin = builtinProject().files;
  for (const name of names) files[`${folder}/${name}`] = builtin[name]!;
}

const exportAll = (entry: string) => `export * from ${JSON.stringify(`../${entry.replace(/\.[jt]sx?$/, "")}`)};\n`;

/**
 * Adds the components that a project lacks. Its new entry file exports them, and everything else that the old entry
 * file exported.
 */
function addPhone({ entry, files }: UIProject, components: string[]): UIProject {
  const folder = freeFolder(files, "ostrel-phone-v4");
  copyBuiltin(files, folder, [
    ...components.map((name) => `${name}.tsx`),
    "Bubble.tsx",
    "types.ts",
    "Foundation.tsx",
    "appearance.tsx",
  ]);
  files[`${folder}/index.tsx`] = [
    "// 保留已有作品，仅补齐当前展示契约。\n",
    exportAll(entry),
    ...components.map((name) => `export { ${name} } from "./${name}";\n`),
  ].join("");
  files[skinFormatPath] = JSON.stringify({ format: 4, previousEntry: entry });
  return { entry: `${folder}/index.tsx`, files };
}

function addFoundation({ entry, files }: UIProject): UIProject {
  const folder = freeFolder(files, "ostrel-foundation-v1");
  copyBuiltin(files, folder, ["Foundation.tsx", "appearance.tsx", "types.ts"]);
  for (const path of Object.keys(files)) {
    if (path.endsWith(".ts")) files[path] = files[path]!.replace(PAGES_BEFORE, PAGES_NOW);
  }
  const foundation = `export { NavigationBar, Surface, ListRow, Button, Field, Option, Switch } from "./Foundation";\n`;
  files[`${folder}/index.tsx`] = exportAll(entry) + foundation;
  const marker = JSON.parse(files[skinFormatPath]!) as object;
  files[skinFormatPath] = JSON.stringify({ ...marker, format: 5 });
  return { entry: `${folder}/index.tsx`, files };
}

/** Brings a project up to what skins must provide today, without changing what its author wrote. */
export function upgradeProject(project: UIProject, format?: keyof typeof missingComponents): UIProject {
  if (format === 4) return addFoundation(project);
  const { entry, files } = project;
  const { entry: builtinEntry, files: builtin } = builtinProject();
  const isBuiltin =
    files[entry] === builtin[builtinEntry] &&
    phoneComponents.every((name) => files[`${name}.tsx`] === builtin[`${name}.tsx`]);
  if (isBuiltin) return { entry, files: { ...files, [skinFormatPath]: '{"format":5}' } };
  return addFoundation(addPhone(project, format ? missingComponents[format] : phoneComponents));
}
