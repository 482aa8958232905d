import { renderHook, waitFor } from "@testing-library/react-native";
import type { JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import * as observe from "@/data/database/observe";
import type { PhoneModeMessageModel } from "@/data/database/schema";
import { createPhoneMessageProjector, projectPhoneModeMessage, useLocalPhoneModeMessages } from "./phoneMessage";

function aRow(changes: Partial<PhoneModeMessageModel> & { payload?: JsonRecord } = {}): PhoneModeMessageModel {
  const { payload = {}, ...columns } = changes;
  const row = { id: "1", beingId: "b", kind: "", version: 1, role: "user", text: "hi", createdAt: 1 };
  return { ...row, payloadJSON: JSON.stringify(payload), ...columns };
}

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
  const rows = () => [aRow({ id: "3", createdAt: 2 }), aRow({ id: "2" }), aRow({ id: "1" })];
  const before = project(rows());
  expect(before.map(({ id }) => id)).toEqual(["1", "2", "3"]);
  expect(project(rows())).toBe(before);
  const after = project([{ ...rows()[0]!, text: "new" }, ...rows().slice(1)]);
  expect(after[0]).toBe(before[0]);
  expect(after[1]).toBe(before[1]);
  expect(after[2]).toMatchObject({ id: "3", text: "new" });
});

test("screens of one conversation share its query until the last one leaves", async () => {
  const observed = jest.spyOn(observe, "observeQuery");
  const created = ["a", "b"].map((being_id, index) => ({ id: `${index}`, being_id, role: "user", text: being_id }));
  await companionDatabase.write((writer) => writer.applyChanges({ phone_mode_messages: { created } }));
  const open = (id?: string) => renderHook(() => useLocalPhoneModeMessages(id));
  const one = await open("a");
  const other = await open(" a ");
  await waitFor(() => expect(one.result.current.messages).toHaveLength(1));
  expect(other.result.current).toBe(one.result.current);
  expect(observed).toHaveBeenCalledTimes(1);
  await one.unmount();
  await other.unmount();

  const all = await open();
  expect(all.result.current.ready).toBe(true);
  await waitFor(() => expect(all.result.current.messages).toHaveLength(2));
  const again = await open("a");
  await waitFor(() => expect(again.result.current).toMatchObject({ ready: true, error: false }));
  expect(observed).toHaveBeenCalledTimes(3);
});
