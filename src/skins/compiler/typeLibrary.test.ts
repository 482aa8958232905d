import { loadTypeScript } from "./loadTypeScript";
import { PROJECT_FOLDER } from "./paths";
import { createProgramCache } from "./programCache";
import { finish } from "./steps";

// Nothing reports a missing declaration: every type that uses it becomes `any`, and skins pass unchecked.
it("holds every declaration that its declarations mention", () => {
  const { ts, typeLibrary } = loadTypeScript();
  const text =
    'import "react"; import "react-native"; import "react-native-svg"; import "expo-blur"; import "@ostrel/loom-ui/nodes";';
  const program = finish(createProgramCache(ts).build({ [`${PROJECT_FOLDER}index.ts`]: text }, typeLibrary));
  program.getCompilerOptions().skipLibCheck = false;
  const nameNotFound = [2304, 2305, 2307, 2552, 2694, 2724, 7016];
  const packages = program.getSourceFiles().filter(({ fileName }) => !fileName.includes("/typescript/lib/"));
  const lost = packages
    .flatMap((file) => program.getSemanticDiagnostics(file))
    .filter(({ code }) => nameNotFound.includes(code))
    .map(({ file, messageText }) => `${file?.fileName}: ${ts.flattenDiagnosticMessageText(messageText, " ")}`);
  expect(lost).toEqual([]);
  // Makes sure that the test has read the declarations at all.
  expect(packages.length).toBeGreaterThan(300);
});
