import { loadTypeScript } from "./loadTypeScript";
import { PROJECT_FOLDER } from "./paths";
import { createProgramCache } from "./programCache";
import { finish } from "./steps";

// A declaration that is missing is silent: whatever leans on it becomes `any`, and skins pass unchecked.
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
  // The declarations were really read.
  expect(packages.length).toBeGreaterThan(300);
});
