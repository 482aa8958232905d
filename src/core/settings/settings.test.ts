/*
 * Checks how client settings are applied, kept and waited for, and how the client describes its
 * own build. The settings tests share one store across the whole file, so each begins with a
 * reset, directly or through `holdRevision`. Time comes from a fake clock, and the platform's
 * properties are replaced for the last test only.
 */
import { createFakeClock } from "@/platform/clock.testing";
import { device } from "@/platform/device";
import { updates } from "@/platform/updates";
import {
  getCompanionClientEdition,
  getConnectionMetadata,
  isNewerOTAVersion,
  otaVersionFromManifest,
} from "./clientIdentity";
import { applyClientSettings, resetClientSettings, useClientSettings, waitForClientSettings } from "./clientSettings";

/**
 * Reads afresh at each call, since every update puts a new state object into the store.
 */
const held = () => useClientSettings.getState();

/**
 * The reset matters: without it, sections that a snapshot can't read would keep values from an
 * earlier test.
 */
function holdRevision(revision: string, items = {}) {
  resetClientSettings();
  expect(applyClientSettings({ mode: "snapshot", revision, items })).toBe("applied");
}

test("a patch must follow on from the revision held; late ones are ignored", () => {
  resetClientSettings();
  expect(applyClientSettings({ mode: "patch", revision: "1", from_revision: "0" })).toBe("resync");
  // This is 2^53. As a number, 9007199254740993 would round to the same value and the last case
  // would be "ignored", so revisions must be compared without that loss.
  const huge = "9007199254740992";
  // Age is checked before `from`, so revision 9 is ignored despite "wrong". `from` is compared as
  // text, so "010" doesn't match "10", and "-11" fails because only digits are allowed.
  const cases: [held: string, revision: string, from: string, result: string][] = [
    ["10", "9", "wrong", "ignored"],
    ["10", "10", "10", "ignored"],
    ["10", "11", "9", "resync"],
    ["10", "11", "010", "resync"],
    ["10", "11", "10", "applied"],
    ["10", "-11", "10", "resync"],
    [huge, "9007199254740993", huge, "applied"],
  ];
  for (const [before, revision, from_revision, result] of cases) {
    holdRevision(before);
    expect(applyClientSettings({ mode: "patch", revision, from_revision })).toBe(result);
    expect(held().revision).toBe(result === "applied" ? revision : before);
  }
});

test("an update replaces what it names, whole, and leaves the rest alone", () => {
  // The keys mix both spellings on purpose, as a section is looked up by its proto name first and
  // then by its JSON name.
  holdRevision("10", {
    ostrel_bridge_enabled: true,
    activities: [{ activityId: "spring" }],
    contact: { officialQqGroups: ["1"], showSkinStudioEntry: false },
    upload: { max_image_count: 9 },
    contentModeration: { enabled: true },
  });
  // Each patch builds on the revision just before it, so calls must count up from the snapshot's
  // 10.
  const patch = (revision: number, items: Record<string, unknown>) =>
    applyClientSettings({ mode: "patch", revision: `${revision}`, from_revision: `${revision - 1}`, items });

  // A null section counts as not named, so the content rules survive; an unknown name is never
  // looked up.
  expect(patch(11, { contact: { showSocialEntry: true }, contentModeration: null, unknown: 1 })).toBe("applied");
  expect(held().values).toMatchObject({
    ostrelBridgeEnabled: true,
    activities: [{ activityId: "spring" }],
    contact: { showSocialEntry: true, officialQqGroups: [] },
    upload: { maxImageCount: 9 },
    contentModeration: { enabled: true },
  });
  // It was false before the patch, so undefined shows that `contact` was replaced and not merged
  // field by field.
  expect(held().values.contact.showSkinStudioEntry).toBeUndefined();

  expect(patch(12, { upload: { maxImageCount: "many" } })).toBe("resync");
  expect(held()).toMatchObject({ revision: "11", values: { upload: { maxImageCount: 9 } } });

  // Snapshots skip the comparison of revisions, so 5 replaces 11. Content rules that a snapshot
  // leaves out are dropped, unlike those it holds in unreadable form.
  expect(applyClientSettings({ mode: "snapshot", revision: "5" })).toBe("applied");
  expect(held()).toMatchObject({ revision: "5", values: { ostrelBridgeEnabled: false, activities: [] } });
  expect(held().values.contentModeration).toBeUndefined();
});

test("a section that can't be read takes no other along, and the content rules stay", () => {
  holdRevision("10", { contentModeration: { enabled: true }, upload: { maxImageCount: 9 } });
  const items = { contentModeration: "no", upload: { maxImageCount: 3 }, contact: { showSocialEntry: true } };
  expect(applyClientSettings({ mode: "snapshot", revision: "11", items })).toBe("applied");
  expect(held().values).toMatchObject({
    contentModeration: { enabled: true },
    upload: { maxImageCount: 3 },
    contact: { showSocialEntry: true },
  });
});

test("a wait ends with the first copy, the end of the session or the time", async () => {
  const clock = createFakeClock();
  resetClientSettings();
  const [first, reset] = [waitForClientSettings(clock), waitForClientSettings(clock)];
  resetClientSettings();
  await expect(first).rejects.toThrow("setting_session_changed");
  await expect(reset).rejects.toThrow("setting_session_changed");

  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it comes. The 8000 must match `WAIT_MS`.
  const late = expect(waitForClientSettings(clock)).rejects.toThrow("setting_snapshot_unavailable");
  await clock.advance(8000);
  await late;

  const waiting = waitForClientSettings(clock);
  applyClientSettings({ mode: "snapshot", revision: "1", items: { upload: { maxImageCount: 4 } } });
  await expect(waiting).resolves.toMatchObject({ upload: { maxImageCount: 4 } });
  // Once settings are known, the wait returns the held object itself, without a timer.
  await expect(waitForClientSettings(clock)).resolves.toBe(held().values);
});

test("the over-the-air version is read from any form of manifest, and only when it is a plain positive number", () => {
  // The 7 is a decoy: the innermost record wins even when it is empty, so `embedded({})` gives 0.
  const embedded = (ostrel: object) => ({ extra: { expoClient: { extra: { ostrel } }, ostrel: { otaVersion: 7 } } });
  const versions: [manifest: unknown, version: number][] = [
    [{ ostrel: { otaVersion: 42 } }, 42],
    [{ extra: { ostrel: { otaVersion: 7 } } }, 7],
    [embedded({ otaVersion: 8 }), 8],
    [embedded({}), 0],
    ...[42.5, "42", 0, -3, 2 ** 53].map((otaVersion): [unknown, number] => [{ ostrel: { otaVersion } }, 0]),
    ...[null, "text", 5].map((manifest): [unknown, number] => [manifest, 0]),
  ];
  expect(versions.map(([manifest]) => otaVersionFromManifest(manifest))).toEqual(
    versions.map(([, version]) => version),
  );
  expect([4, 5].map((version) => isNewerOTAVersion({ ostrel: { otaVersion: 5 } }, version))).toEqual([true, false]);
});

test("the connection metadata describe the running code", () => {
  expect(getConnectionMetadata()).toMatchObject({
    appVersion: "1.0.0",
    otaVersion: "1",
    isOta: false,
    platform: "android",
  });
  const createdAt = new Date("2026-05-20T12:00:00Z");
  jest.replaceProperty(updates, "createdAt", createdAt);
  // A publication date alone isn't enough; it is reported only while an over-the-air update is
  // running.
  expect(getConnectionMetadata().otaPublishedAt).toBe("");
  jest.replaceProperty(updates, "isEnabled", true);
  jest.replaceProperty(updates, "isEmbeddedLaunch", false);
  // The running update's manifest takes precedence over the build configuration, hence "6".
  jest.replaceProperty(updates, "manifest", { ostrel: { otaVersion: 6 } });
  expect(getConnectionMetadata()).toMatchObject({
    isOta: true,
    otaVersion: "6",
    otaPublishedAt: "2026-05-20T12:00:00.000Z",
  });
  // Only the exact text "cn" selects that edition; other case, other names and a missing value
  // fall back to "international".
  const editions = ["cn", "CN", "moon", undefined].map((clientEdition) => {
    jest.replaceProperty(device, "buildConfig", { ostrel: { clientEdition } });
    return getCompanionClientEdition();
  });
  expect(editions).toEqual(["cn", "international", "international", "international"]);
  // `device` and `updates` are shared objects, so their replaced properties must be put back.
  jest.restoreAllMocks();
});
