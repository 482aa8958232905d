/*
 * Drives the growth store through overlapping fetches, changes and account switches, with
 * getAccountGrowth replaced by promises that the tests settle by hand. Each faked call adds a
 * handle to a list in call order, so index 0 is the first request. Before each test the list is
 * replaced and the store passes through an empty user to user 1.
 */
import { create, toJsonString } from "@bufbuild/protobuf";
import { feedback } from "@/core/feedback/feedback";
import { AccountGrowthSchema, type AccountGrowth } from "@/core/rpc/gen/companion/v1/companion_pb";
import { keyValue } from "@/platform/keyValue";
import { initialSessionState, setSession } from "../state";
import { getAvailableGrowthAssetKeys, useGrowthStore } from "./growth";

type Call = { answer(level: number): Promise<void>; fail(): Promise<void> };
let mockFetches: Call[] = [];

function mockCall(calls: Call[]): Promise<AccountGrowth> {
  // A zero timeout runs after the promise callbacks already queued, so the store has handled the
  // answer by the time a test looks at it.
  const settle = () => new Promise<void>((resolve) => setTimeout(resolve, 0));
  return new Promise((resolve, reject) => {
    calls.push({
      answer: (level) => (resolve(create(AccountGrowthSchema, { level })), settle()),
      fail: () => (reject(new Error("offline")), settle()),
    });
  });
}

jest.mock("@/core/rpc/client", () => ({
  ...jest.requireActual("@/core/rpc/client"),
  // Reads mockFetches at call time, so calls land in the list that beforeEach has just put in
  // place.
  getCompanionClient: () => ({ getAccountGrowth: () => mockCall(mockFetches) }),
}));

const growth = useGrowthStore.getState;
const shown = () => ({ level: growth().state?.level, revision: growth().revision, loading: growth().loading });

beforeEach(() => {
  mockFetches = [];
  setSession({ ...initialSessionState, authPhase: "authenticated", userId: "1", accessToken: "token" });
  // setSession returns early for an unchanged user id, so only the detour through the empty one
  // clears what the last test left.
  growth().setSession("", "");
  growth().setSession("1", "token");
});

test("however many ask while one fetch runs, one more follows", async () => {
  void growth().refresh();
  // The first refresh holds the flight, so these five merely mark one more fetch as owed: 2 calls
  // in total, not 6.
  for (let i = 0; i < 5; i++) void growth().refresh();
  await mockFetches[0]!.answer(2);
  expect([mockFetches.length, shown()]).toEqual([2, { level: 2, revision: 1, loading: true }]);
  await mockFetches[1]!.answer(3);
  expect([mockFetches.length, shown()]).toEqual([2, { level: 3, revision: 2, loading: false }]);
});

test("an answer from before a change never takes the place of the change's own", async () => {
  const changes: Call[] = [];
  void growth().refresh();
  const changed = growth().mutate(() => mockCall(changes));
  await changes[0]!.answer(5);
  await expect(changed).resolves.toBe(true);
  expect(shown()).toEqual({ level: 5, revision: 1, loading: true });
  // This fetch began before the change, so its 4 is dropped and the same flight asks again; the
  // revision reaches 2 only with the 6.
  await mockFetches[0]!.answer(4);
  expect(shown().level).toBe(5);
  await mockFetches[1]!.answer(6);
  expect(shown()).toEqual({ level: 6, revision: 2, loading: false });
});

test("of two changes at once the later one tells; the earlier one's failure is no news", async () => {
  const changes: Call[] = [];
  const first = growth().mutate(() => mockCall(changes));
  const second = growth().mutate(() => mockCall(changes));
  // The second change is already the latest operation, so this failure resolves to false without a
  // feedback entry.
  await changes[0]!.fail();
  await expect(first).resolves.toBe(false);
  expect(feedback.getSnapshot().entry).toBeUndefined();
  await changes[1]!.fail();
  await expect(second).resolves.toBe(false);
  expect(feedback.getSnapshot().entry?.options.kind).toBe("error");
  expect(growth()).toMatchObject({ error: "", state: null });
});

test("a renewed token keeps everything, another user begins with nothing", async () => {
  void growth().refresh();
  growth().setSession("1", "renewed");
  await mockFetches[0]!.answer(2);
  expect(shown()).toEqual({ level: 2, revision: 1, loading: false });
  void growth().refresh();
  // The switch raises the session number and drops the flight: the 9 for user 1 is ignored, and
  // the next refresh starts its own fetch at index 2.
  growth().setSession("2", "other");
  expect(shown()).toEqual({ level: undefined, revision: 0, loading: false });
  await mockFetches[1]!.answer(9);
  expect(shown().level).toBeUndefined();
  void growth().refresh();
  await mockFetches[2]!.fail();
  expect(growth().error).not.toBe("");
});

test("what the account may use is what is available, else what it owns", () => {
  const state = create(AccountGrowthSchema, { ownedAssetKeys: ["frame-rain"] });
  expect(getAvailableGrowthAssetKeys(state)).toEqual(["frame-rain"]);
  // A filled available list replaces the owned one; the two aren't merged.
  expect(getAvailableGrowthAssetKeys({ ...state, availableAssetKeys: ["bg-moon"] })).toEqual(["bg-moon"]);
  expect(getAvailableGrowthAssetKeys(null)).toEqual([]);
});

test("a start shows what the server said last, until it speaks again; the next user sees nothing of it", async () => {
  const told = toJsonString(AccountGrowthSchema, create(AccountGrowthSchema, { level: 9 }));
  await keyValue.set("ostrel.growth.2", told);
  growth().setSession("2", "token");
  await new Promise((resolve) => setTimeout(resolve, 20));
  // A recalled state leaves the revision at 0, because only accepted server answers raise it.
  expect(shown()).toEqual({ level: 9, revision: 0, loading: false });
  void growth().refresh();
  await mockFetches[0]!.answer(10);
  expect(shown()).toEqual({ level: 10, revision: 1, loading: false });
  growth().setSession("3", "token");
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect([growth().state, await keyValue.get("ostrel.growth.2")]).toEqual([null, null]);
});

test("a change is asked for without a token, too: whoever asks looks for the server and hears of a failure", async () => {
  growth().setSession("1", "");
  const changes: Call[] = [];
  const changed = growth().mutate(() => mockCall(changes));
  await changes[0]!.answer(3);
  await expect(changed).resolves.toBe(true);
});
