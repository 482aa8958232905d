/*
 * Tests which rows of the simulated phone become messages, first on single rows without a
 * database, then through the hooks on stored ones. The same rule exists twice, as
 * projectPhoneModeMessage and as the SQL condition of the query, and one test holds the two
 * against each other. The remaining ones follow the window of a conversation and the latest
 * message of each being while rows arrive.
 */
import { renderHook, waitFor } from "@testing-library/react-native";
import { act } from "react";
import type { JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import * as observe from "@/data/database/observe";
import type { PhoneModeMessageModel } from "@/data/database/schema";
import {
  createPhoneMessageProjector,
  projectPhoneModeMessage,
  useLatestPhoneMessages,
  useLocalPhoneModeMessages,
} from "./phoneMessage";

/**
 * The payload is written as JSON, but a payloadJSON among the changes comes last and wins, which
 * is how a test gets a damaged one such as "{".
 */
function aRow(changes: Partial<PhoneModeMessageModel> & { payload?: JsonRecord } = {}): PhoneModeMessageModel {
  const { payload = {}, ...columns } = changes;
  const row = { id: "1", beingId: "b", kind: "", version: 1, role: "user", text: "hi", createdAt: 1 };
  return { ...row, payloadJSON: JSON.stringify(payload), ...columns };
}

// The expected fields are only a part of the message. In the image row, withdrawn is the text
// "true" and not the boolean, so it reads as false.
test.each([
  ["an empty kind is text", {}, { kind: "text_message", text: "hi", withdrawn: false, quote_text: "" }],
  ["version 0 counts as 1", { version: 0 }, { version: 1 }],
  ["text keeps without its payload", { payloadJSON: "{" }, { text: "hi", context_position: "" }],
  ["withdrawn text may be blank", { text: " ", payload: { withdrawn: true } }, { withdrawn: true }],
  [
    "stickers have two sides",
    { kind: "sticker_message", role: "system", payload: { sticker_id: "s" } },
    { role: "user", sticker_id: "s", text: "" },
  ],
  [
    "images",
    {
      kind: "image_message",
      role: "assistant",
      payload: { withdrawn: "true", status: "ready", context_position: "12", attachment: { id: 5 } },
    },
    { role: "user", withdrawn: false, image_status: "ready", context_position: "12", attachment: { id: "5" } },
  ],
  ["friend requests", { kind: "friend_request", payload: { being_name: 5 } }, { role: "system", being_name: "" }],
])("%s", (_case, row, expected) => {
  expect(projectPhoneModeMessage(aRow(row))).toMatchObject([expected]);
});

// Text shows without a readable payload, but the other kinds need one, so "{" hides the voice
// message.
test.each([
  ["a newer format", { version: 2 }],
  ["another kind", { kind: "poll" }],
  ["a system text", { role: "system" }],
  ["a blank text", { text: "  " }],
  ["a voice message with a damaged payload", { kind: "voice_message", payloadJSON: "{" }],
])("%s isn't shown", (_case, row) => {
  expect(projectPhoneModeMessage(aRow(row))).toEqual([]);
});

test("an unchanged conversation keeps its list, a changed row gets the only new record", () => {
  const project = createPhoneMessageProjector();
  // Each call makes new row objects, so the list can only be kept by comparing what the rows hold.
  // Rows 1 and 2 have the same time and are put in order by id.
  const rows = () => [aRow({ id: "3", createdAt: 2 }), aRow({ id: "2" }), aRow({ id: "1" })];
  const before = project(rows());
  expect(before.map(({ id }) => id)).toEqual(["1", "2", "3"]);
  expect(project(rows())).toBe(before);
  const after = project([{ ...rows()[0]!, text: "new" }, ...rows().slice(1)]);
  expect(after[0]).toBe(before[0]);
  expect(after[1]).toBe(before[1]);
  expect(after[2]).toMatchObject({ id: "3", text: "new" });
});

const store = (rows: PhoneModeMessageModel[]) => {
  const created = rows.map(({ beingId: being_id, payloadJSON: payload_json, createdAt: created_at, ...row }) => {
    return { ...row, being_id, payload_json, created_at };
  });
  return companionDatabase.write((writer) => writer.applyChanges({ phone_mode_messages: { created } }));
};

test("the database leaves out exactly the rows that aren't shown, so they take no place among the newest", async () => {
  const payloads = ["{}", "{", "[]", '{"withdrawn":true}'];
  const kinds = ["", "text_message", "sticker_message", "image_message", "voice_message", "friend_request", "poll"];
  const looks = [{}, { text: " \n" }, { role: "system" }, { version: 2 }];
  const rows = kinds.flatMap((kind) =>
    payloads.flatMap((payloadJSON) => looks.map((look) => aRow({ kind, payloadJSON, beingId: "kinds", ...look }))),
  );
  // Of the 7 * 4 * 4 = 112 rows, 34 are shown: 5 for each of the two text kinds and 6 for each of
  // the other four known ones. That is below the page of 45, so the first list holds them all.
  const numbered = rows.map((row, index) => ({ ...row, id: String(1000 + index) }));
  await store(numbered);
  const { result, unmount } = await renderHook(() => useLocalPhoneModeMessages("kinds"));
  await waitFor(() => expect(result.current.ready).toBe(true));
  expect(result.current.messages).toEqual(createPhoneMessageProjector()(numbered));
  await unmount();
});

test("screens of one conversation share its query, which brings older messages on request and keeps them", async () => {
  const observed = jest.spyOn(observe, "observeQuery");
  const rows = (from: number, to: number) =>
    Array.from({ length: to - from }, (_, index) => aRow({ id: String(from + index), createdAt: from + index }));
  await store(rows(1000, 1080));
  const one = await renderHook(() => useLocalPhoneModeMessages("b"));
  const other = await renderHook(() => useLocalPhoneModeMessages(" b "));
  const shown = () => one.result.current.messages.map(({ id }) => id);
  await waitFor(() => expect(shown()).toHaveLength(45));
  expect(other.result.current.messages).toBe(one.result.current.messages);
  // Counted before the next message arrives, because a window that has to read more rows calls
  // observeQuery again.
  expect(observed).toHaveBeenCalledTimes(1);

  await act(() => store(rows(1080, 1081)));
  await waitFor(() => expect(shown().at(-1)).toBe("1080"));
  // With 1080 there are 46 rows from 1035 on, more than the limit of 45, so the limit grows to 90,
  // but only those 46 are shown.
  expect([shown()[0], shown().length]).toEqual(["1035", 46]);
  // Now 46 + 45 = 91 are wanted, and the 81 stored ones all fit.
  await act(() => one.result.current.loadOlder());
  await waitFor(() => expect(shown()[0]).toBe("1000"));
  expect(one.result.current.hasOlder).toBe(false);
  await one.unmount();
  await other.unmount();
});

test("each being's latest message is the newest that is shown; of equal times the larger id", async () => {
  // The query looks for a latest message per row of beings, so both beings must be stored.
  await companionDatabase.write((writer) => writer.applyChanges({ beings: { created: [{ id: "x" }, { id: "y" }] } }));
  const latest = await renderHook(() => useLatestPhoneMessages());
  await act(() =>
    store([
      aRow({ id: "51", beingId: "x", createdAt: 5 }),
      aRow({ id: "52", beingId: "x", createdAt: 5 }),
      aRow({ id: "53", beingId: "x", createdAt: 6, version: 2 }),
      aRow({ id: "54", beingId: "y", kind: "friend_request" }),
    ]),
  );
  // Message 53 is newer than 52 but in format 2, so it is passed over.
  await waitFor(() =>
    expect([...(latest.result.current?.values() ?? [])].map(({ id }) => id).sort()).toEqual(["52", "54"]),
  );
});
