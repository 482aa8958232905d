import { files } from "@/platform/files";
import type { PickedAsset } from "@/platform/imagePicker";

/** What a picker hands over: a file that begins as images of this type do. */
export async function pickedImage(name: string, beginning = "\xff\xd8\xff"): Promise<PickedAsset> {
  const uri = `${files.cache}${name}`;
  await files.writeBytes(uri, Buffer.from(beginning, "latin1"));
  return { uri, name };
}
