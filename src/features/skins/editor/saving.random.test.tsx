/*
 * Runs the saving of skin drafts against a real test server with one account that all tests here
 * share. Each test writes a skin straight to the server, opens an editor on it, saves through the
 * functions under test and then reads the server's record, so that the outcome is judged by what
 * was stored. The first test draws random faults and foreign writes; the others follow fixed
 * stories about stopping a run and about an unreadable format.
 */
import { runInThisContext } from "node:vm";
import type { UIArtifact } from "@ostrel/loom-ui";
import { seededRandom, seedFrom } from "@/core/shared/random.testing";
import { env } from "@/platform/env";
import { serverClient } from "@/session/server/connection";
import { useAppStore } from "@/session/store";
import { useSkinEditors, type SkinEditor } from "@/skins/designer/editorStore";
import { commitDraft, persistDraft, restoreFinished } from "@/skins/designer/editorWork";
import { maintainSkinEditor } from "@/skins/designer/skinEditors";
import { skinFormatPath, versionedSkinProject, type SkinProject } from "@/skins/project/format";
import { StudioConflictError } from "@/skins/studio/studioErrors";
import type { StudioDraft } from "@/skins/studio/StudioSessions";
import { useSkinStore } from "@/skins/workspace/state";
import { refreshSkins, setSkinAccount } from "@/skins/workspace/workspace";
import { chatDefinition } from "@/slots/runtime";
import { startServer, type TestServer } from "../../../../server";

const ROUNDS = Number(process.env.OSTREL_EDITOR_ROUNDS ?? 30);
/**
 * The test's title contains the seed, so a failing sequence of rounds can be repeated by setting
 * the variable to it.
 */
const seed = seedFrom(process.env.OSTREL_EDITOR_SEED);
const { oneOf } = seededRandom(seed);

let server: TestServer;
let userId: string;
// The order matters: the globals are replaced and the server's address is set before the login,
// and the user id must be known before the skin account is set.
beforeAll(async () => {
  for (const level of ["info", "warn", "error"] as const) jest.spyOn(console, level).mockImplementation();
  // React Native's test setup replaces these, so the test needs Node's own to reach the server.
  for (const name of ["fetch", "Headers", "Request", "Response"]) {
    Object.assign(globalThis, { [name]: runInThisContext(name) });
  }
  server = await startServer();
  env.apiBaseUrl = server.url;
  const account = server.control.createAccount();
  ({ userId } = account);
  await useAppStore.getState().logout();
  await useAppStore.getState().login(account.email, account.password);
  await setSkinAccount(userId, true);
});
afterAll(() => server.close());

/**
 * The text ends up as a line comment in the entry file, which lets a test recognise by that file
 * alone which version was stored.
 */
const projectSaying = (text: string): SkinProject => ({
  entry: "index.tsx",
  files: { "index.tsx": `// ${text}`, [skinFormatPath]: '{"format":5}' },
});
/**
 * Takes the last record, which must be the skin of the current test, since each test adds one to
 * the same account. It throws if there is none.
 */
const stored = () => server.control.records(userId, "ui_skins").at(-1)!;
const said = () => (JSON.parse(stored().project_json) as SkinProject).files["index.tsx"];

/**
 * The record must be on the server before the refresh, because the skin is then looked up in the
 * workspace that the refresh has filled. Replaces all open editors, so that no editor of an
 * earlier test remains.
 */
async function openEditor(project = projectSaying("start")): Promise<SkinEditor> {
  const skinId = server.control.newId();
  const project_json = versionedSkinProject(project, chatDefinition.version);
  const record = { id: skinId, name: "Mine", project_json, revision: "1", valid: true, updated_at: 1 };
  server.control.write(userId, { ui_skins: [record] });
  await refreshSkins();
  const { pairingToken } = await serverClient().getSkinStudioConnection({ skinId });
  const skin = useSkinStore.getState().workspace.skins.find(({ id }) => id === skinId)!;
  // An editor with only the fields that saving uses.
  const editor = { userId, skin, pairingToken, lifetime: new AbortController() } as SkinEditor;
  useSkinEditors.setState({ editors: { [skinId]: editor } });
  return editor;
}

test(`drafts are saved once, and never over another device's work (OSTREL_EDITOR_SEED=${seed})`, async () => {
  const editor = await openEditor();
  const { signal } = new AbortController();
  for (let round = 0; round < ROUNDS; round++) {
    const before = BigInt(stored().revision);
    const trouble = oneOf(["none", "lose_answer", "refuse", "refuse twice", "drop", "foreign"] as const);
    if (trouble === "foreign") {
      const project_json = versionedSkinProject(projectSaying(`foreign ${round}`), "");
      // Moves the stored revision on by one while the editor still holds the old one, so the save
      // that follows is based on an outdated revision.
      server.control.write(userId, { ui_skins: [{ ...stored(), revision: String(before + 1n), project_json }] });
    } else if (trouble === "refuse twice") server.control.fault({ at: "SaveSkinDraft", does: "refuse", times: 2 });
    else if (trouble !== "none") server.control.fault({ at: "SaveSkinDraft", does: trouble });

    const artifact = { definitionVersion: chatDefinition.version } as UIArtifact;
    const draft: StudioDraft = { project: projectSaying(`own ${round}`), artifact, diagnostics: [], changedPaths: [] };
    const save = oneOf([persistDraft, commitDraft]);
    // Turns a rejection into a plain value, because the stored record has to be checked after
    // failed saves too.
    const failure: unknown = await save(editor, draft, signal).then(
      () => undefined,
      (reason: unknown) => reason,
    );
    // Faults that this round didn't use up must not reach the next one.
    server.control.clearFaults();

    // Troubles that aren't listed here fall through to the default: the save has to succeed and
    // count once. With "lose_answer" in round 3, "// own 3" must be stored and the revision be one
    // higher, not two, although the save may have been sent again.
    const expected = {
      foreign: { text: `// foreign ${round}`, steps: 1n },
      "refuse twice": { text: undefined, steps: 0n },
    }[trouble as "foreign"] ?? { text: `// own ${round}`, steps: 1n };
    // The trouble stands on both sides only so that a failure message names it.
    expect([trouble, BigInt(stored().revision) - before]).toEqual([trouble, expected.steps]);
    if (expected.text) expect(said()).toBe(expected.text);
    expect(failure instanceof StudioConflictError).toBe(trouble === "foreign");
    expect(failure === undefined).toBe(trouble !== "foreign" && trouble !== "refuse twice");
    // Holds after failed saves too. If a foreign write raises the revision from 5 to 6, the editor
    // must know 6 afterwards, or the next round would start with a conflict.
    expect(editor.skin.revision).toBe(stored().revision);
  }
  await refreshSkins();
  expect(useSkinStore.getState().workspace.skins[0]!.projectJson).toBe(stored().project_json);
}, 120_000);

test("a stopped run leaves the skin as the last finished version of it", async () => {
  const editor = await openEditor();
  const { signal } = editor.lifetime;
  const artifact = { definitionVersion: chatDefinition.version } as UIArtifact;
  const draftSaying = (text: string) => ({ project: projectSaying(text), artifact, diagnostics: [], changedPaths: [] });
  const { project_json: before } = stored();
  await persistDraft(editor, draftSaying("half"), signal);
  await persistDraft(editor, draftSaying("half and more"), signal);
  await restoreFinished(editor);
  // Restoring is a save of its own and doesn't turn the revision back: it starts at 1, the two
  // drafts make it 2 and 3, and the restored project gets 4.
  expect(stored()).toMatchObject({ project_json: before, valid: true, revision: "4" });

  await persistDraft(editor, draftSaying("new"), signal);
  // After the commit, the new project is the finished version, so restoring must not return to the
  // one from the start.
  await commitDraft(editor, draftSaying("new"), signal);
  await restoreFinished(editor);
  expect(said()).toBe("// new");
});

test("a stopped run keeps what another device has made of its draft, also after it went on with that", async () => {
  const editor = await openEditor();
  const { signal } = editor.lifetime;
  const draftSaying = (text: string) => ({ project: projectSaying(text), diagnostics: [], changedPaths: [] });
  await persistDraft(editor, draftSaying("half"), signal);
  const project_json = versionedSkinProject(projectSaying("half and foreign"), "");
  // The editor's own draft was revision 2. The foreign write takes 3, so the stored project is no
  // longer the one that this editor saved.
  server.control.write(userId, { ui_skins: [{ ...stored(), revision: "3", project_json }] });
  await restoreFinished(editor);
  expect(said()).toBe("// half and foreign");
  await persistDraft(editor, draftSaying("half, foreign and more"), signal);
  await restoreFinished(editor);
  expect(said()).toBe("// half, foreign and more");
  // Each save also refreshes the skins in the background. Waits for that, so that the server isn't closed too early.
  await refreshSkins();
});

test("a skin whose format can't be read opens with this fault, and is saved only once it is mended", async () => {
  const project = projectSaying("start");
  project.files[skinFormatPath] = '{"format":9}';
  const { skin } = await openEditor(project);
  // Removes the partial editor made above, so that the one read below is the full one with a
  // studio.
  useSkinEditors.setState({ editors: {} });
  const end = maintainSkinEditor(skin, () => "");
  const { studio } = useSkinEditors.getState().editors[skin.id]!;
  const call = async (tool: string, given: object) => {
    const { content } = await studio.call("session", tool, { ...given }, new AbortController().signal);
    return JSON.parse((content[0] as { text: string }).text) as object;
  };
  const fault = { diagnostics: [{ code: "UI_PROJECT_FORMAT" }] };
  expect(await call("get_context", {})).toMatchObject(fault);
  const write = [{ path: "index.tsx", text: "// changed" }];
  // The edit is kept in the session although it doesn't compile, as the next call reads it back,
  // while the server still has the old text.
  expect(await call("edit_files", { write })).toMatchObject({ status: "compile_failed", ...fault });
  expect(await call("read_files", { paths: ["index.tsx"] })).toMatchObject({ files: [{ text: "// changed" }] });
  expect(said()).toBe("// start");
  end();
});
