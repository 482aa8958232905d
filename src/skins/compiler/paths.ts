/** The folder of the compiler's own file system in which a project lies. */
export const PROJECT_FOLDER = "/project/";

/** Without empty and "." parts; ".." takes the part before it away. */
export function normalizePath(path: string): string {
  const kept: string[] = [];
  for (const part of path.split("/")) {
    if (part === "..") kept.pop();
    else if (part && part !== ".") kept.push(part);
  }
  return kept.join("/");
}

/** What a relative name means in a file of the project. */
export const resolveFrom = (file: string, name: string): string =>
  normalizePath(file.slice(0, file.lastIndexOf("/") + 1) + name);

export const ASSET_MANIFEST = "loom-assets.json";
