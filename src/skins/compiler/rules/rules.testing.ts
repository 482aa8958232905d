import { loadTypeScript } from "../loadTypeScript";
import { PROJECT_FOLDER } from "../paths";
import { createProgramCache } from "../programCache";
import { finish } from "../steps";

const { ts, typeLibrary } = loadTypeScript();
const programs = createProgramCache(ts);

export { ts };

/** A program of one file, "index.tsx", beside what it may import. The declarations are parsed once for all tests. */
export function programOf(text: string, library = typeLibrary) {
  const path = `${PROJECT_FOLDER}index.tsx`;
  const program = finish(programs.build({ [path]: text }, library));
  return { program, entry: program.getSourceFile(path)! };
}
