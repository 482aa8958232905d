import { existsSync, globSync, readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import ts from "typescript";

const ENDINGS = ["", ".ts", ".tsx", ".types.ts", "/index.ts", "/index.tsx"];

function importsOf(file: string): string[] {
  const { importedFiles } = ts.preProcessFile(readFileSync(file, "utf8"), true, true);
  return importedFiles.flatMap(({ fileName }) => {
    if (!/^(\.|@\/)/.test(fileName)) return [];
    const path = fileName.startsWith("@/") ? join("src", fileName.slice(2)) : join(dirname(file), fileName);
    const found = ENDINGS.map((ending) => path + ending).find((name) => /\.tsx?$/.test(name) && existsSync(name));
    return found ? [found] : [];
  });
}

/** Types that go in circles tie files together just as much as values do. */
test("no file needs itself, not even for a type", () => {
  const files = globSync("{src,server,packages,e2e,scripts}/**/*.{ts,tsx}").filter((file) => !file.includes("/gen/"));
  const imports = new Map(files.map((file) => [file, importsOf(file)]));
  const done = new Set<string>();
  const cycles: string[] = [];
  const visit = (file: string, road: string[]) => {
    if (road.includes(file)) return void cycles.push([...road.slice(road.indexOf(file)), file].join(" → "));
    if (done.has(file)) return;
    for (const next of imports.get(file) ?? []) visit(next, [...road, file]);
    done.add(file);
  };
  for (const file of files) visit(file, []);
  expect(cycles).toEqual([]);
});
