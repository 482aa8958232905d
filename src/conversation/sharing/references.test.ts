/*
 * Checks how message ids become references and how a list of references survives the trip through
 * a route's parameters. Parsing is all or nothing: one bad entry makes the whole list undefined.
 */
import { keepsakeReference, keepsakeRoute, keepsakeShareReference, parseKeepsakeReferences } from "./references";

const IMAGE = "0B7E6C1A-1B2C-4D3E-8F90-A1B2C3D4E5F6";

// The reply number in an id counts from 1 and has six digits, while replyIndex counts from 0, so
// 000003 gives 2. The number 000001 is refused, and so is a reply suffix on a chat id.
it.each([
  ["chat", "42", { source: "chat", messageId: "42", replyIndex: 0 }],
  ["phone", "42:reply:000003", { source: "phone", messageId: "42", replyIndex: 2 }],
  ["phone", `phone-image:${IMAGE}`, { source: "phone_image", messageId: IMAGE, replyIndex: 0 }],
  ["chat", `phone-image:${IMAGE}`, undefined],
  ...["0", "042", "-42", " 42", "42\n", "42:reply:000002"].map((id) => ["chat", id, undefined] as const),
  ...["1", "000001", "2", "0000002"].map((position) => ["phone", `42:reply:${position}`, undefined] as const),
] as const)("%s message %j", (source, id, reference) => {
  expect(keepsakeShareReference(source, id)).toEqual(reference);
});

it("reads back what an address holds, and nothing that isn't wholly valid", () => {
  const reference = keepsakeReference("phone", "42:reply:000002")!;
  const text = keepsakeRoute("7", reference).params.references;
  expect(parseKeepsakeReferences(text)).toEqual([reference]);
  expect(parseKeepsakeReferences("")).toEqual([]);
  const chat = { source: "chat", messageId: "42", replyIndex: 0 };
  const listed = (...entries: unknown[]) => parseKeepsakeReferences(JSON.stringify(entries));
  expect(listed({ ...chat, more: true })).toEqual([chat]);
  expect(listed(...Array.from({ length: 50 }, () => chat))).toHaveLength(50);
  const wrong = [{ source: "phone_image" }, { replyIndex: 1 }, { replyIndex: "0" }, { messageId: "42:reply:000002" }];
  for (const change of wrong) expect(listed(chat, { ...chat, ...change })).toBeUndefined();
  expect(listed(...Array.from({ length: 51 }, () => chat))).toBeUndefined();
  // Spaces after JSON are still valid JSON, so the padded text can only be refused for its length
  // of 8193.
  for (const other of ["[]", "{}", "[", text.padEnd(8193)]) expect(parseKeepsakeReferences(other)).toBeUndefined();
});
