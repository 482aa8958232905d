/*
 * Runs the chat list, the being list and the user's profile against a real database: changes are
 * applied as the server would name their fields, and the resulting store state is compared.
 * Hydration reads both lists and keeps observing them, so later writes reach the store without
 * another call, but only after a short wait. Module-level state outlives a test, which is why both
 * the projection and the database are reset before each one.
 */
import { companionDatabase, type ChangeSet } from "@/data/database";
import { killAtStatement } from "@/platform/sql.node";
import {
  avatarSymbolForBeing,
  hydrateLocalChatsProjection,
  refreshLocalChatsProjection,
  resetLocalChatsProjectionRuntime,
  useLocalChatsProjection,
} from "./chats";
import { observeLocalUserProfile, readLocalUserProfile } from "./userProfile";

const apply = (changes: ChangeSet) => companionDatabase.write((writer) => writer.applyChanges(changes));
const projection = () => useLocalChatsProjection.getState();
/** Observed queries read again after a write has ended. */
const settled = () => new Promise((resolve) => setTimeout(resolve, 30));

beforeEach(async () => {
  // Ends the previous test's observations first, so that emptying the database doesn't publish
  // into the store.
  resetLocalChatsProjectionRuntime();
  await companionDatabase.write((writer) => writer.reset());
});

test("the chat list shows last messages, unread counts and the latest interaction first", async () => {
  const message = (id: string, chat_id: string, role: string, created_at: number) => ({
    id,
    chat_id,
    role,
    created_at,
    text: `text ${id}`,
    client_message_id: `c${id}`,
  });
  // Chat 4 points to a being that doesn't exist, so the inner join drops it from the list.
  await apply({
    beings: {
      created: [
        { id: "b", name: " ada", updated_at: 1, phone_friend_status: "pending" },
        { id: "b2", avatar_symbol: "👩‍🚀!", updated_at: 2, chat_background_surface_transparency: 0 },
      ],
    },
    chats: {
      created: [
        { id: "1", being_id: "b", last_seen_message_id: 9, created_at: 100, updated_at: 100 },
        { id: "2", being_id: "b2", created_at: 300, updated_at: 301, memory_level: "high" },
        { id: "3", being_id: "b2", created_at: 300, updated_at: 302 },
        { id: "4", being_id: "missing" },
      ],
    },
    messages: {
      // Ids count as integers: 10 is the newest.
      created: [message("9", "1", "user", 200), message("10", "1", "assistant", 400), message("8", "1", "user", 500)],
    },
  });
  await hydrateLocalChatsProjection();
  const { chats, beings, status } = projection();
  expect(status).toBe("ready");
  // Chats 3 and 2 tie at 300, their creation time, and `updated_at` decides, 302 before 301. Chat
  // 1 counts as 200: its newest user message by id is 9, although message 8 carries the later time
  // 500.
  expect(chats.map(({ chatId }) => chatId)).toEqual(["3", "2", "1"]);
  // Only message 10 lies above the last seen id 9, hence one unread. `updatedAt` is the larger of
  // the chat's 100 and the preview's 400.
  expect(chats[2]).toMatchObject({
    beingId: "b",
    beingName: " ada",
    avatarSymbol: "A",
    memoryLevel: "off",
    legacyImportState: "none",
    previewText: "text 10",
    previewRole: "assistant",
    previewClientMessageId: "c10",
    previewAt: 400,
    lastInteractionAt: 200,
    unreadCount: 1,
    createdAt: 100,
    updatedAt: 400,
  });
  expect(chats[1]).toMatchObject({ previewText: "", previewAt: 0, unreadCount: 0, memoryLevel: "high" });
  // A transparency of 0 must survive as a real value, while an absent one becomes undefined.
  expect(beings).toMatchObject([
    { beingId: "b2", avatarSymbol: "👩‍🚀", phoneFriendStatus: "friend", chatBackgroundSurfaceTransparency: 0 },
    { beingId: "b", phoneFriendStatus: "pending", chatBackgroundSurfaceTransparency: undefined },
  ]);

  // Only what changed gets a new record.
  await apply({ messages: { created: [message("11", "1", "user", 600)] } });
  await settled();
  const after = projection();
  expect(after.chats.map(({ chatId }) => chatId)).toEqual(["1", "3", "2"]);
  // Messages 10 and 11 are both above 9; the count ignores the role, so the user's own message is
  // included.
  expect(after.chats[0]).toMatchObject({ unreadCount: 2, lastInteractionAt: 600 });
  expect([after.chats[1], after.chats[2], after.beings]).toEqual([chats[0], chats[1], beings]);
  // Identity matters beyond equality: selectors that return the same object don't make screens
  // render again.
  expect(after.chats[1]).toBe(chats[0]);
  expect(after.beings).toBe(beings);
  await refreshLocalChatsProjection();
  expect(projection().chats).toBe(after.chats);
});

test("a reset drops late results and ends every wait; the next start reads anew", async () => {
  await apply({ beings: { created: [{ id: "b" }] }, chats: { created: [{ id: "1", being_id: "b" }] } });
  const first = hydrateLocalChatsProjection();
  expect(hydrateLocalChatsProjection()).toBe(first);
  resetLocalChatsProjectionRuntime();
  // Would hang if the reset didn't release the waiting callers, because the stopped observations
  // no longer publish.
  await first;
  await settled();
  expect(projection()).toEqual({ chats: [], beings: [], status: "loading" });
  // The refresh replaces the observations that hydration has just started, yet both promises
  // resolve, since they wait in one shared list.
  await Promise.all([hydrateLocalChatsProjection(), refreshLocalChatsProjection()]);
  expect(projection().chats).toHaveLength(1);
});

test.each([
  ["a refresh", refreshLocalChatsProjection],
  ["the next start of the session", hydrateLocalChatsProjection],
])("a list that can't be read keeps what it showed, and %s brings it back", async (_case, readAgain) => {
  jest.spyOn(console, "error").mockImplementation();
  await apply({ beings: { created: [{ id: "b" }] }, chats: { created: [{ id: "1", being_id: "b" }] } });
  await hydrateLocalChatsProjection();
  killAtStatement(1);
  await refreshLocalChatsProjection();
  // The failed read changes only the status, so the earlier rows stay visible.
  expect(projection()).toMatchObject({ status: "error", chats: [{ chatId: "1" }] });
  await companionDatabase.close();
  // Hydration reads again here only because the failure cleared its remembered promise.
  await readAgain();
  expect(projection()).toMatchObject({ status: "ready", chats: [{ chatId: "1" }] });
});

// An empty symbol falls back to the name, then to "B". Two blanks count as a symbol, so the name
// isn't used and nothing is shown.
test.each([
  ["x", "Ada", "X"],
  ["", "  ada", "A"],
  ["", "", "B"],
  ["  ", "Ada", ""],
])("symbol %j and name %j show as %j", (avatarSymbol, name, shown) => {
  expect(avatarSymbolForBeing({ avatarSymbol, name })).toBe(shown);
});

test("the user's profile is read and followed", async () => {
  expect(await readLocalUserProfile()).toBeNull();
  const seen: unknown[] = [];
  const stop = observeLocalUserProfile((profile) => seen.push(profile?.preferredName));
  // Lets the first, empty result arrive before the user is created; `seen` therefore starts with
  // undefined.
  await settled();
  await apply({ users: { created: [{ id: "7", preferred_name: "Bo", app_onboarding_completed_at: 1700000000000 }] } });
  await settled();
  stop();
  expect(seen).toEqual([undefined, "Bo"]);
  const profile = await readLocalUserProfile();
  expect(profile).toMatchObject({ userId: "7", appOnboardingCompletedAt: 1700000000000n, minorModeEnabled: false });
  // Needs its own check, because `toMatchObject` passes over additional properties.
  expect(profile).not.toHaveProperty("sharePreferencesWithBeings");
});
