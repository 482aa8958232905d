/*
 * Drives a StudioConnection and a ClientStudio against a test server, with the real compiler and a
 * renderer that returns a fixed result. beforeAll() brings back the network, starts the server and
 * signs in a new account, which openStudio() relies on. openStudio() pairs a new skin with a
 * studio and returns helpers that send a message and wait for the assistant's item of that run.
 * The test talks to the designer through them and checks the steps it took and a file it saved.
 */
import { runInThisContext } from "node:vm";
import { createUIRuntime } from "@ostrel/loom-ui";
import { subscribeStudioLogs } from "@/core/logs/studioLogs";
import { applyClientSettings } from "@/core/settings/clientSettings";
import { env } from "@/platform/env";
import { serverClient } from "@/session/server/connection";
import { useAppStore } from "@/session/store";
import { chatDefinition, runtimeOptions } from "@/slots/runtime";
import { presentationSource } from "@/slots/runtime/presentationSource.generated";
import { startServer, type TestServer } from "../../../server";
import { clientCompiler } from "../compiler";
import { previewScenes } from "../previews/scenes";
import { parseSkinProject, versionedSkinProject } from "../project/format";
import { studioAddress } from "./appStudio";
import { ClientStudio } from "./ClientStudio";
import { StudioConnection } from "./StudioConnection";
import type { StudioDraft } from "./StudioSessions";

let server: TestServer;

beforeAll(async () => {
  for (const level of ["info", "warn"] as const) jest.spyOn(console, level).mockImplementation();
  // React Native's test setup takes the network away.
  for (const name of ["fetch", "Headers", "Request", "Response", "WebSocket"]) {
    // Jest runs test files in a context of their own. runInThisContext evaluates the name in
    // Node's main context instead, where its built-in network classes are still in place.
    Object.assign(globalThis, { [name]: runInThisContext(name) });
  }
  server = await startServer();
  env.apiBaseUrl = server.url;
  server.control.setDesignerPace(0);
  const { email, password } = server.control.createAccount();
  await useAppStore.getState().logout();
  await useAppStore.getState().login(email, password);
  applyClientSettings({ mode: "snapshot", revision: "1", items: { contentModeration: { enabled: true, rules: [] } } });
});
afterAll(() => server.close());

/**
 * Looks again every 20 ms and has no limit of its own, so a wait in vain ends with the test's
 * timeout. Any falsy value counts as not yet.
 */
async function until<Value>(look: () => Value | Promise<Value>): Promise<NonNullable<Value>> {
  for (;;) {
    const found = await look();
    if (found) return found;
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
}

/** A device that draws nothing, and for the rest is the real one. */
async function openStudio() {
  const client = serverClient();
  const sourceProjectJson = versionedSkinProject(presentationSource, chatDefinition.version);
  const { id: skinId } = await client.createSkin({ sourceSkinId: "system", sourceProjectJson, name: "Mine" });
  const { pairingToken, clientPath } = await client.getSkinStudioConnection({ skinId });
  // The last saved state, as the server returned it. Its revision is what the next save names as
  // expected, so each save has to replace it.
  let stored = { projectJson: sourceProjectJson, revision: 1n };
  const keep =
    (version: string) =>
    async (_session: string, { project, artifact }: StudioDraft) => {
      const projectJson = versionedSkinProject(project, version);
      const expectedRevision = stored.revision;
      // A project that doesn't compile is saved too, but marked as not valid.
      const valid = artifact !== undefined;
      stored = await client.saveSkinDraft({ skinId, projectJson, expectedRevision, valid, pairingToken });
    };
  // StudioSessions.preview() refuses to draw without this capability.
  const capabilities = () => ({ ...runtimeOptions.capabilities(), preview: true });
  const runtime = createUIRuntime({ ...runtimeOptions, capabilities });
  const studio = new ClientStudio(runtime, {
    compiler: clientCompiler,
    compile: (surface, project) =>
      clientCompiler.compileClientProject(
        { definition: chatDefinition, surface, project, capabilities: runtime.capabilities },
        runtimeOptions.digest,
      ),
    scenes: previewScenes,
    // With a single size and no commitScenes, validateAndCommit() has just one picture to draw.
    previewSizes: () => [{ width: 390, height: 844 }],
    renderPreview: async () => ({ data: "", mimeType: "image/png", width: 390, height: 844 }),
    sendPreview: async () => undefined,
    loadProject: async () => parseSkinProject(stored.projectJson),
    persistDraft: keep(""),
    commitDraft: keep(chatDefinition.version),
  });
  const connection = new StudioConnection(studio);
  connection.connect(studioAddress(clientPath), pairingToken);
  // Before the welcome, the connection would treat a request to open an editor as a protocol
  // error.
  await until(() => connection.getSnapshot().phase === "connected");
  await client.prepareSkinStudio({ skinId, pairingToken });

  // The id of the request is also the run id of its answer. While the conversation is running this
  // gives undefined, so until() goes on looking and no half-finished item is returned.
  const settled = (requestId: string) =>
    until(async () => {
      const { items, running } = await client.getSkinConversation({ skinId });
      return running ? undefined : items.find(({ runId, role }) => runId === requestId && role === "assistant");
    });
  return {
    connection,
    files: () => parseSkinProject(stored.projectJson).files,
    async wish(text: string) {
      const requestId = crypto.randomUUID();
      await client.sendSkinMessage({ skinId, requestId, text, pairingToken });
      return settled(requestId);
    },
    async answer(questionId: string, answers: object) {
      const requestId = crypto.randomUUID();
      const answersJson = JSON.stringify(answers);
      await client.answerSkinQuestions({ skinId, questionId, requestId, pairingToken, answersJson });
      return settled(requestId);
    },
  };
}

test("The designer fulfils wishes, asks back, and mends its own mistakes", async () => {
  const studio = await openStudio();
  // Lists the tool events in order, as name and status. Events without a tool become an empty
  // list, which flatMap drops.
  const steps = ({ events }: Awaited<ReturnType<typeof studio.wish>>) =>
    events.flatMap(({ tool }) => (tool ? `${tool.toolName} ${tool.status}` : []));

  // The first edit is refused as invalid, and the second one succeeds within the same run.
  const neon = await studio.wish("Make it neon");
  expect([neon.status, ...steps(neon)]).toEqual([
    "completed",
    "get_context completed",
    "read_files completed",
    "edit_files invalid",
    "edit_files completed",
    "send_preview completed",
  ]);

  const cat = await studio.wish("Green and rounder, with my cat in the header");
  expect([cat.status, ...steps(cat)]).toContain("generate_image completed");
  expect(cat.status).toBe("completed");
  // Reads the saved project, not the conversation, so the edit must have gone through keep().
  expect(studio.files()["Bubble.tsx"]).toContain("borderRadius: 24,");

  const question = await studio.wish("Surprise me");
  // The run that asked the question lends its id as the question's id.
  const answered = await studio.answer(question.runId, { mood: { selectedIds: ["sea"], other: "" } });
  expect([answered.status, ...steps(answered)]).toContain("edit_files completed");

  // Subscribes before the disconnect, so that the log entry can't be missed. The close handler
  // logs before it checks whether its socket is current, which is why the entry also comes after a
  // deliberate disconnect().
  const closed = new Promise<void>((resolve) => {
    subscribeStudioLogs(({ stage }) => stage === "connection.closed" && resolve());
  });
  studio.connection.disconnect();
  await closed;
}, 120_000);
