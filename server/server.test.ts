/*
 * Starts one real server and tries it from outside, as a device would: with Connect calls, a
 * websocket and plain HTTP. `signIn` gives an account with its own client, `connect` opens the
 * websocket for its token, and `server.control` sets up data, scripts replies, orders trouble and
 * reads what is stored. All tests share the one server, so each makes accounts of its own and
 * looks at their records only. Messages on a websocket are consumed in order, so a test has to
 * await them in the order in which they are sent.
 */
import { once } from "node:events";
import { Code, ConnectError, createClient, type Client } from "@connectrpc/connect";
import { createConnectTransport } from "@connectrpc/connect-node";
import { WebSocket } from "ws";
import { CompanionService, UserErrorDetailSchema } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Content } from "./companion";
import { startServer, type TestServer } from ".";

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

/**
 * Without a token no Authorization header is sent at all, which is how the calls made before
 * signing in are tried.
 */
function clientWith(accessToken = ""): Client<typeof CompanionService> {
  const transport = createConnectTransport({
    baseUrl: server.url,
    httpVersion: "1.1",
    interceptors: [
      (next) => (request) => {
        if (accessToken) request.header.set("Authorization", `Bearer ${accessToken}`);
        return next(request);
      },
    ],
  });
  return createClient(CompanionService, transport);
}

/**
 * The default is evaluated anew on each call, so `signIn()` makes a fresh account every time.
 * Passing a person signs the same account in again, which gives it a new session.
 */
async function signIn(person = server.control.createAccount()) {
  const answer = await clientWith().login({ identifier: person.email, password: person.password });
  return { ...person, ...answer, client: clientWith(answer.accessToken) };
}

/** A device's websocket: `next(type)` gives the next message of that type, also when it has already arrived. */
async function connect(accessToken: string, language?: string) {
  const socket = new WebSocket(server.wsUrl);
  const arrived: Content[] = [];
  // Listened for from the start, so a close that comes before a test awaits `closed` is still
  // caught. The reason arrives as a buffer and is turned into text for comparing.
  const closed = once(socket, "close").then(([code, reason]) => [code, String(reason)]);
  socket.on("message", (data) => {
    arrived.push((JSON.parse(String(data)) as { content: Content }).content);
    // An event of our own on the same socket. It wakes a waiting `next` only after the message is
    // in `arrived`, which the "message" event itself would not promise.
    socket.emit("arrived");
  });
  await once(socket, "open");
  const send = (content: Content) => socket.send(JSON.stringify({ type: "event", content }));
  send({ type: "hello", access_token: accessToken, client: { language } });

  // Looks through what has arrived first and sleeps only if nothing fits, then looks again after
  // each new message. It has no time limit of its own, so a message that doesn't come ends in the
  // test runner's timeout.
  async function next(type: string, matches: (content: Content) => boolean = () => true): Promise<Content> {
    for (;;) {
      const place = arrived.findIndex((content) => content.type === type && matches(content));
      // Takes out the match together with everything before it. With `setting`, `error`,
      // `sync_changes` waiting, `next("error")` returns the error, forgets the setting and leaves
      // only `sync_changes` for later.
      if (place >= 0) return arrived.splice(0, place + 1).at(-1)!;
      await once(socket, "arrived");
    }
  }
  return { send, next, arrived, closed, close: () => socket.terminate() };
}

/**
 * Turns a rejected call into a plain value, so a test can compare the Connect code and the app's
 * own reason at once. The reason is undefined when the failure carries no error detail, as with a
 * cut connection.
 */
async function failureOf(call: Promise<unknown>) {
  const failure = ConnectError.from(
    await call.then(
      () => undefined,
      (error: unknown) => error,
    ),
  );
  return { code: failure.code, reason: failure.findDetails(UserErrorDetailSchema)[0]?.reason };
}

test("only the two of a conversation write into it, and only as friends", async () => {
  const [ada, ben, stranger] = [await signIn(), await signIn(), await signIn()];
  const conversationId = server.control.befriend(ada.userId, ben.userId);
  // The text doubles as the client message id, so different texts count as different messages.
  const write = ({ client }: typeof ada, value: string) =>
    client.sendSocialMessage({ conversationId, clientMessageId: value, content: { case: "text", value } });
  await write(ada, "Hello");
  // The stranger and the former friend get the very same refusal.
  const refused = { code: Code.PermissionDenied, reason: "social.friendRequired" };
  expect(await failureOf(write(stranger, "Hello from me"))).toEqual(refused);
  // Social calls know a person as `actor-` and the user id. The profile is read first because
  // removing a friend has to name the version of the relationship it is based on.
  const { relationship } = await ada.client.getSocialProfile({ id: `actor-${ben.userId}` });
  await ada.client.mutateSocialFriend({
    peerId: `actor-${ben.userId}`,
    action: "remove",
    requestId: "parted",
    expectedVersion: relationship!.version,
  });
  // Ada ended the friendship, yet it is Ben who is refused here: parting works in both directions.
  expect(await failureOf(write(ben, "Are you there?"))).toEqual(refused);
  // Both keep the history after parting. The list holds "Hello" alone, so the refused messages
  // were not stored.
  for (const { client } of [ada, ben]) {
    expect((await client.pullSocialSync({})).messages.map(({ text }) => text)).toEqual(["Hello"]);
  }
  expect(await stranger.client.pullSocialSync({})).toMatchObject({ conversations: [], messages: [] });
});

test("a person registers with the printed code, signs in, and keeps the session by refreshing it", async () => {
  const anyone = clientWith();
  const phone = "+8613800138000";
  await anyone.sendRegistrationPhoneCode({ phone });
  // A wrong code is tried first. The real one must still work afterwards, so a failed attempt
  // doesn't use it up.
  const registration = { phone, password: "long-enough", verificationCode: "000000" };
  expect(await failureOf(anyone.registerWithPhone(registration))).toMatchObject({ reason: "auth.verificationInvalid" });
  const verificationCode = server.control.code(phone)!;
  const registered = await anyone.registerWithPhone({ ...registration, verificationCode });
  // A taken number is refused as soon as a code is asked for, before any registration.
  expect(await failureOf(anyone.sendRegistrationPhoneCode({ phone }))).toMatchObject({ reason: "auth.phoneTaken" });

  // The first refresh's answer is lost: the same token must work again.
  await anyone.refreshSession({ refreshToken: registered.refreshToken });
  const { accessToken } = await anyone.refreshSession({ refreshToken: registered.refreshToken });
  // A pull without a revision starts from nothing, so the account and its beings come as created
  // records. A new account already has two beings.
  const { users, beings } = await clientWith(accessToken).pullSync({});
  expect(JSON.parse(users!.createdJson[0]!)).toMatchObject({ id: registered.user!.userId, phone });
  expect(beings!.createdJson).toHaveLength(2);

  // The access token was good for the pull above, so the failure below comes from the expiry
  // alone.
  server.control.expireTokens(registered.user!.userId);
  expect(await failureOf(clientWith(accessToken).pullSync({}))).toEqual({
    code: Code.Unauthenticated,
    reason: "auth.sessionExpired",
  });
});

test("capitals in an address keep nobody out, and don't mix up two people", async () => {
  const anyone = clientWith();
  const mara = server.control.createAccount({ email: "Mara@Ostrel.local" });
  // The password defaults to the one Mara started with, also after she has changed it.
  const enter = (identifier: string, password = mara.password) => anyone.login({ identifier, password });
  expect((await enter("mara@ostrel.local")).user!.userId).toBe(mara.userId);

  await anyone.sendPasswordResetCode({ identifier: "mara@ostrel.local" });
  // The code was asked for in small letters but is found under the address as the account spells
  // it.
  const verificationCode = server.control.code(mara.email)!;
  await anyone.resetPasswordWithCode({ identifier: "MARA@ostrel.local", verificationCode, password: "another-one" });
  // Now two accounts differ only in capitals, and the exact spelling decides between them.
  // `enter(other.email)` uses the first default password, which the second account got as well,
  // while Mara's own is "another-one" by now.
  const other = server.control.createAccount({ email: "mara@ostrel.local" });
  expect((await enter(other.email)).user!.userId).toBe(other.userId);
  expect((await enter(mara.email, "another-one")).user!.userId).toBe(mara.userId);
});

test("a new sign-in replaces the old session, but a repeated request for it doesn't", async () => {
  const person = server.control.createAccount();
  // The request id makes the second login a repeat: it returns the same token instead of starting
  // a session that would end the first.
  const request = { identifier: person.email, password: person.password, requestId: "sign-in-1" };
  const first = await clientWith().login(request);
  expect((await clientWith().login(request)).accessToken).toBe(first.accessToken);

  const old = await connect(first.accessToken);
  // Waiting for `sync_ready` makes sure the old socket is signed in before the next sign-in
  // replaces its session.
  await old.next("sync_ready");
  const { accessToken } = await signIn(person);
  const current = await connect(accessToken);
  await current.next("sync_ready");
  // The device is told why in a message first, and then the socket closes with 1008, the websocket
  // code for a policy violation.
  expect(await old.next("error")).toMatchObject({ code: "session_replaced" });
  expect(await old.closed).toEqual([1008, "session_replaced"]);
  // `connect` succeeds even with an unknown token, because the token goes out in the hello after
  // the socket has opened. The refusal shows only in how it closes.
  const stranger = await connect("unknown");
  expect(await stranger.closed).toEqual([1008, "unauthenticated"]);
  current.close();
});

test("pulls and pushes bring a device to the same records, over gaps, in steps, with deletions", async () => {
  const { userId, accessToken, client } = await signIn();
  const { control } = server;
  const being = control.addBeing(userId, { name: "Mira" });
  const chat = control.addChat(userId, being.id, ["hello", "hi"]);
  const before = control.revision(userId);
  const device = await connect(accessToken);
  expect(await device.next("sync_ready")).toMatchObject({ latest_revision: before });

  // Loses the push about the renaming, so the device misses one revision.
  control.fault({ at: "sync_changes", does: "drop" });
  await client.renameChat({ chatId: chat.id, title: "lost on the way" });
  await client.deleteMessage({ messageId: BigInt(chat.messageIds[1]!) });
  // If `before` is 7, the renaming makes 8 and the deletion 9. The push covers only the step from
  // 8 to 9, and a device still at 7 can tell from `from_revision` that it has missed something.
  expect(await device.next("sync_changes")).toEqual({
    type: "sync_changes",
    from_revision: before + 1,
    revision: before + 2,
    messages: { created: [], updated: [], deleted: [chat.messageIds[1]] },
  });

  // With one revision per pull, the first step brings the renaming and stops at `before + 1`. The
  // deletion is not in it yet, so the device has to pull again from the returned timestamp.
  control.limitPulls(userId, 1);
  const step = await client.pullSync({ lastPulledRevision: BigInt(before) });
  expect(step.timestamp).toBe(BigInt(before + 1));
  expect(JSON.parse(step.chats!.updatedJson[0]!)).toMatchObject({ id: chat.id, title: "lost on the way" });
  expect(step.messages!.deletedIds).toEqual([]);

  // A deleted being takes its chats along on the device, so only the being is reported.
  control.limitPulls(userId, Infinity);
  await client.deleteBeing({ beingId: being.id });
  // Continues from where the limited pull stopped, not from `before`. A collection named for
  // initializing comes as a whole snapshot, even when it is empty.
  const rest = await client.pullSync({ lastPulledRevision: step.timestamp, initializeCollections: ["ui_skins"] });
  expect(rest.beings!.deletedIds).toEqual([being.id]);
  // The renamed chat may not turn up again in either list, since its being is gone.
  expect(rest.chats!.createdJson.concat(rest.chats!.updatedJson)).toEqual([]);
  expect(rest.snapshots).toMatchObject([{ collection: "ui_skins", recordsJson: [] }]);
  device.close();
});

test("a first message opens a chat, and the reply streams in whole states until it is stored", async () => {
  const { userId, accessToken, client } = await signIn();
  const { control } = server;
  const being = control.addBeing(userId);
  const device = await connect(accessToken);
  const ready = await device.next("sync_ready");
  expect(ready).toMatchObject({ chat_request_status_supported: true, setting: { mode: "snapshot" } });
  expect(ready.setting).toHaveProperty("items.content_moderation.rules");

  // The script is set before the message is sent, because the reply it triggers is made from it.
  control.script(userId, { text: "你好呀👋", thinking: "A greeting.", recallCount: 3, retries: 1, pace: 1 });
  const attachments = [{ client_attachment_id: "a1", file_name: "n.txt", mime_type: "text/plain", content: "aGk=" }];
  const message = {
    type: "user_message",
    id: "r1",
    being_id: being.id,
    memory_level: "low",
    text: "你好",
    attachments,
  };
  // Sent twice with the same id, as a device does when it is unsure. The stored records below show
  // one message and one reply.
  device.send(message);
  device.send(message);
  // The message names no chat, so the server opens one and reports its id together with the
  // request's.
  const { chat_id: chatId } = await device.next("open_chat", ({ request_id: id }) => id === "r1");
  expect(await device.next("assistant_stream")).toMatchObject({ retrying: true, retry_attempt: 1, text: "" });
  // Each state holds the whole text so far, not just the new piece: first "你好呀", at the end
  // "你好呀👋". A device can replace what it shows and needn't join anything.
  expect(await device.next("assistant_stream", ({ text }) => text !== "")).toMatchObject({
    text: "你好呀",
    thinking: "A greeting.",
    recall_count: 3,
    done: false,
  });
  const done = await device.next("assistant_stream", (stream) => stream.done === true);
  // The last state names the revision that contains the stored reply, so the device knows how far
  // it must sync to have it as a record.
  expect(done).toMatchObject({ text: "你好呀👋", required_revision: control.revision(userId) });

  const stored = control.records(userId, "messages");
  // `toMatchObject` also compares the length of a list, so a third record would fail here.
  expect(stored).toMatchObject([
    { chat_id: chatId, client_message_id: "r1", role: "user" },
    { chat_id: chatId, id: done.assistant_message_id, role: "assistant", text: "你好呀👋" },
  ]);
  device.send({ type: "chat_request_status", id: "r1" });
  expect(await device.next("chat_request_status")).toMatchObject({ request_id: "r1", status: "ended" });

  // The attachment's server id appears only in the stored record; the device sent its own `a1`.
  // The content "aGk=" is "hi" in base64, which the download must give back.
  const [attachment] = JSON.parse(stored[0]!.attachments_json!) as { id: string }[];
  const address = `${server.url}/message-attachments/content?attachment_id=${attachment!.id}`;
  const download = (token: string) => fetch(address, { headers: { Authorization: `Bearer ${token}` } });
  expect(await (await download(accessToken)).text()).toBe("hi");
  // Another account gets 404, the same as for something that doesn't exist.
  expect((await download((await signIn()).accessToken)).status).toBe(404);

  control.script(userId, { text: "again", pace: 1 });
  await client.regenerateLatestReply({ messageId: BigInt(stored[1]!.id) });
  // Checks the text as well as `done`, so that only the end of the new reply counts.
  await device.next("assistant_stream", (stream) => stream.done === true && stream.text === "again");
  // The new reply takes the place of the old one; the user's message stays as it was.
  expect(control.records(userId, "messages").map(({ text }) => text)).toEqual(["你好", "again"]);
  device.close();
});

test("a reply can be stopped, fail after the message was stored, or be refused with it", async () => {
  const { userId, accessToken, client } = await signIn();
  const { control } = server;
  const being = control.addBeing(userId);
  const chat = control.addChat(userId, being.id, []);
  const device = await connect(accessToken);
  // The request id doubles as the text. The chat is given, so no `open_chat` has to be awaited.
  const send = (id: string) =>
    device.send({ type: "user_message", id, being_id: being.id, chat_id: chat.id, text: id, attachments: [] });

  // 28 characters 50 times over make 1,400, enough for the reply to be still running when the stop
  // arrives.
  control.script(userId, { text: "a long story that never ends".repeat(50), pace: 5 });
  send("stopped");
  await device.next("assistant_stream", ({ text }) => text !== "");
  // A stop has to name the request that is being answered. With another id it isn't accepted and
  // the reply goes on, so the second stop still finds it.
  expect(await client.stopChatReply({ chatId: chat.id, requestId: "another" })).toMatchObject({ accepted: false });
  expect(await client.stopChatReply({ chatId: chat.id, requestId: "stopped" })).toMatchObject({ accepted: true });
  const last = await device.next("assistant_stream", (stream) => stream.done === true);
  expect(last).toMatchObject({ user_canceled: true });
  // What had been written up to the stop is stored, and it equals the last state the device was
  // sent.
  expect(control.records(userId, "messages").at(-1)).toMatchObject({ role: "assistant", text: last.text });

  // Two scripts in a row serve the next two messages in order: the first reply fails, the second
  // message is refused.
  control.script(
    userId,
    { text: "", failure: { code: "LLM-MODEL-001", retryable: true } },
    { text: "", refusal: "no" },
  );
  send("failed");
  // Here only the reply failed. The message is stored, so the device may ask for a reply again but
  // needn't send the text anew.
  expect(await device.next("error")).toMatchObject({ request_id: "failed", message_persisted: true, retryable: true });
  send("refused");
  // A refusal takes the message with it: nothing is stored, as the last check of this test
  // confirms.
  expect(await device.next("error")).toMatchObject({ request_id: "refused", message_persisted: false, code: "no" });
  expect(control.records(userId, "messages").map((message) => message.client_message_id)).toContain("failed");
  expect(control.records(userId, "messages").map((message) => message.client_message_id)).not.toContain("refused");
  device.close();
});

test("whoever has taken their first steps is written to by name, later once more, and never against their wish", async () => {
  const { control } = server;
  control.welcomeNewcomers({ greeting: 0, assistant: 0.1, thought: 0.2, pause: 0.1, pace: 1 });
  const join = async (language: string, preferredName: string) => {
    // Zero means that onboarding isn't done, so `firstSteps` really is the first time.
    const person = await signIn(control.createAccount({ app_onboarding_completed_at: 0 }));
    const device = await connect(person.accessToken, language);
    await device.next("sync_ready");
    // Reads the server's records, not the websocket. The being is looked up on every call because
    // it may not exist yet; until then the list is empty.
    const heard = (from = "Lumi") => {
      const being = control.records(person.userId, "beings").find(({ name }) => name === from);
      const messages = control.records(person.userId, "phone_mode_messages");
      return messages.filter(({ being_id }) => being_id === being?.id).map(({ text }) => text);
    };
    const firstSteps = () => person.client.completeNewUserOnboarding({ preferredName, timeZone: "Europe/London" });
    return { ...person, device, heard, firstSteps };
  };
  const ada = await join("en", "Ada");
  const lin = await join("zh-CN", "小林");
  const quiet = await join("en", "Max");
  // Must come before the first steps, since these are what sets off the greetings.
  await quiet.client.updateProactiveMessageSettings({ enabled: false });
  for (const { firstSteps } of [ada, lin, quiet]) await firstSteps();
  // The first steps again, since their answer was lost: nobody is greeted twice.
  await ada.firstSteps();

  // The notification only serves as a signal to look again; the condition itself reads the stored
  // messages and ignores the content.
  await ada.device.next("notification_counts", () => ada.heard().length >= 3);
  // Exactly three messages, although the first steps were reported twice.
  expect(ada.heard()).toEqual(["Hi Ada, how was your day?", expect.stringContaining("I'm Lumi"), expect.any(String)]);
  await lin.device.next("notification_counts", () => lin.heard().length >= 3);
  expect(lin.heard()[0]).toBe("小林，今天过得怎么样？");
  // Checked after the other two have heard all three messages, so that a greeting for this account
  // would have had time to arrive too.
  expect(quiet.heard()).toEqual([]);

  expect(ada.heard("Ostrel")[0]).toMatch(/^Hello Ada/);
  expect((await ada.client.listRoleplayCards({})).cards.map(({ name }) => name)).toHaveLength(2);

  await ada.client.createBeing({ name: "Kestin", officialCharacterId: "kestin" });
  // Nobody has written to the new being, so what is heard from it was sent of its own accord.
  await ada.device.next("notification_counts", () => ada.heard("Kestin").length > 0);
  expect(ada.heard("Kestin")[0]).toContain("Ada on the channel");
  for (const { device } of [ada, lin, quiet]) device.close();
});

test("a being keeps what it is told about somebody's life, in their own words, and no secrets", async () => {
  const { userId, client } = await signIn();
  const being = server.control.records(userId, "beings").find(({ name }) => name === "Lumi")!;
  // Small talk stands between the facts on purpose: "haha" must neither be kept nor cut the rest
  // of the sister's story off from its beginning.
  const said = ["hi", "I'm seeing my sister on Friday", "she just had a baby", "haha", "a girl, Rosie", "How are you?"];
  // Sent one after another, since a line like "she just had a baby" makes sense only after the one
  // before it.
  for (const text of [...said, "can I tell you a secret?", "I never told anyone that I hate my job", "它叫咪咪"]) {
    await client.sendPhoneMessage({ beingId: being.id, clientMessageId: `told ${text}`, text });
  }
  const { entries } = await client.getHippocampus({ beingId: being.id });
  // One entry in all: three lines quoted word for word under the person they are about. The
  // greeting, the questions, the confession and the last line leave nothing behind.
  expect(entries.map(({ source, content }) => [source, content])).toEqual([
    ["Your sister", "“I'm seeing my sister on Friday”\n“she just had a baby”\n“a girl, Rosie”"],
  ]);
});

test("trouble can be ordered, also over HTTP, and only by pages of this machine", async () => {
  const { userId, client } = await signIn();
  // The path names the control command and the body lists its arguments in order, so
  // `order(origin, "records", userId, "beings")` does the same as `control.records(userId,
  // "beings")`.
  const order = (origin: string, command: string, ...given: unknown[]) =>
    fetch(`${server.url}/control/${command}`, { method: "POST", headers: { origin }, body: JSON.stringify(given) });
  expect((await order("https://example.com", "clearFaults")).status).toBe(403);

  // The call is carried out and only its answer is lost, so "Once" exists although the client saw
  // a failure. The refusal ordered next comes before the handler, so "Never" isn't created.
  await order("http://localhost:8081", "fault", { at: "CreateBeing", does: "lose_answer" });
  expect(await failureOf(client.createBeing({ name: "Once" }))).toMatchObject({ reason: undefined });
  await order("http://localhost:8081", "fault", {
    at: "CreateBeing",
    does: "refuse",
    code: "unavailable",
    reason: "busy",
  });
  expect(await failureOf(client.createBeing({ name: "Never" }))).toEqual({ code: Code.Unavailable, reason: "busy" });
  const beings = (await (await order("http://localhost:8081", "records", userId, "beings")).json()) as {
    name: string;
  }[];
  expect(beings.map(({ name }) => name)).toEqual(expect.arrayContaining(["Once"]));
  expect(beings.map(({ name }) => name)).not.toContain("Never");

  // With the server away the failure has no reason from the app. After it comes back, the same
  // client and token work again, so sessions and records outlast the break.
  await server.goAway();
  expect(await failureOf(client.pullSync({}))).toMatchObject({ reason: undefined });
  await server.comeBack();
  expect((await client.pullSync({})).timestamp).toBe(BigInt(server.control.revision(userId)));
});

test("profile, settings and notices reach the device as they change", async () => {
  const { userId, accessToken, client } = await signIn();
  const { control } = server;
  const device = await connect(accessToken);
  const { setting, notification_counts: counts } = await device.next("sync_ready");
  expect(counts).toEqual({ revision: "1", counts: {} });

  // Settings are given in camel case and reach the device in snake case: `showEntry` becomes
  // `show_entry`.
  control.publishSettings({ theater: { showEntry: true }, ostrelBridgeEnabled: false }, userId);
  const patch = await device.next("setting");
  // The patch builds on the revision the device got with `sync_ready`, so it can be applied
  // without asking for a snapshot.
  expect(patch).toMatchObject({ mode: "patch", from_revision: (setting as Content).revision });
  expect(patch.items).toEqual({ theater: { show_entry: true }, ostrel_bridge_enabled: false });
  device.send({ type: "setting", mode: "request_snapshot" });
  const snapshot = await device.next("setting");
  // The snapshot has the patch's revision, since asking changes nothing. It holds the patched
  // values along with the settings the patch left out.
  expect(snapshot).toMatchObject({ mode: "snapshot", revision: patch.revision, items: patch.items });
  expect(snapshot.items).toHaveProperty("content_moderation.rules");

  control.countUnseen(userId, "being:1", 2);
  expect(await device.next("notification_counts")).toMatchObject({ snapshot: { counts: { "being:1": 2 } } });
  device.send({ type: "notification_counts", mode: "clear", key: "being:1" });
  // Clearing sets the count to 0 and keeps the key, so the device hears of the change.
  expect(await device.next("notification_counts")).toMatchObject({ snapshot: { counts: { "being:1": 0 } } });

  const friend = await signIn();
  control.befriend(userId, friend.userId);
  // Remembers the friend's revision before the profile changes, so the later pull brings only what
  // came after.
  const { revision } = await friend.client.pullSocialSync({});
  const userAvatar = { mimeType: "image/png", content: new Uint8Array([1, 2, 3]) };
  const { user } = await client.updateUserPersonalization({ preferredName: "Lin", userAvatar });
  expect(await device.next("sync_changes")).toMatchObject({ users: { updated: [{ preferred_name: "Lin" }] } });
  const { conversations } = await friend.client.pullSocialSync({ revision });
  // The friend's conversation carries the peer's name, so a new name has to reach the friend's
  // sync as well as the account's own device.
  expect(conversations).toMatchObject([{ peer: { name: "Lin" } }]);
  const avatar = await fetch(`${server.url}/user-avatars/content?avatar_ref=${user!.avatarRef}`, {
    headers: { Authorization: `Bearer ${accessToken}` },
  });
  expect(new Uint8Array(await avatar.arrayBuffer())).toEqual(userAvatar.content);

  await client.enableMinorMode({ password: "1234" });
  expect(await failureOf(client.disableMinorMode({ password: "4321" }))).toMatchObject({
    reason: "minorMode.passwordIncorrect",
  });
  // The wrong password changed nothing: the mode is still on.
  expect(control.records(userId, "users")).toMatchObject([{ minor_mode_enabled: true }]);
  device.close();
});
