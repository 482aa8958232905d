import { until } from "@/core/shared/waiting.testing";
import { platformFaults } from "@/platform/faults";
import { files } from "@/platform/files";
import { confirmStored, outgoing, post, readStored, type Route } from "./outbox";

afterEach(() => platformFaults.reset());

test("a picture that turns up in the conversation while the device still stores it leaves no record behind", async () => {
  const conversation = "phone:1:2";
  const uri = `${files.cache}a.png`;
  await files.writeBytes(uri, new Uint8Array([1]));
  const route: Route = { send: async () => {}, sync: async () => {}, isStored: async () => true, failureText: "" };
  const image = { clientAttachmentId: "a", fileName: "a.png", mimeType: "image/png", size: 1, content: "", uri };
  platformFaults.delay("files", 5);
  const sending = post(route, conversation, { kind: "image", image });
  await until(() => outgoing(conversation).length > 0);
  await confirmStored(conversation, new Set(["a"]));
  await sending;
  await readStored();
  expect(outgoing(conversation)).toEqual([]);
});
