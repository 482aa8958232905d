/** A picked or cropped image, ready to upload. */
export interface ImageDraft {
  uri: string;
  mimeType: string;
  content: Uint8Array;
}

export interface ChatBackgroundDraft extends ImageDraft {
  width: number;
  height: number;
  /** The point of the image that stays in view, each from 0 to 1. */
  focalX: number;
  focalY: number;
  zoom: number;
  surfaceTransparency: number;
}

/** Absent leaves the image as it is. */
export type ImageEdit<Draft extends ImageDraft = ImageDraft> = Draft | { remove: true } | null | undefined;

export function chosenImage<Draft extends ImageDraft>(edit: ImageEdit<Draft>): Draft | undefined {
  return edit && !("remove" in edit) ? edit : undefined;
}

/** Stores a picture just uploaded under the server's reference, so that it needn't be downloaded again. */
export async function keepImage<Draft extends ImageDraft>(
  edit: ImageEdit<Draft>,
  reference: string | undefined,
  store: (reference: string, draft: Draft) => Promise<void>,
): Promise<void> {
  const draft = chosenImage(edit);
  if (draft && reference) await store(reference, draft);
}

export function avatarForRPC(edit: ImageEdit) {
  if (!edit) return undefined;
  if ("remove" in edit) return { remove: true };
  return { mimeType: edit.mimeType, content: asBytes(edit.content) };
}

export function chatBackgroundForRPC(edit: ImageEdit<ChatBackgroundDraft>) {
  if (!edit) return undefined;
  if ("remove" in edit) return { remove: true };
  const { mimeType, content, focalX, focalY, zoom, surfaceTransparency } = edit;
  return { mimeType, content: asBytes(content), focalX, focalY, zoom, surfaceTransparency };
}

/** Messages of the wire schema hold bytes in plain buffers, never in shared ones. */
function asBytes(content: Uint8Array): Uint8Array<ArrayBuffer> {
  return content.buffer instanceof ArrayBuffer ? (content as Uint8Array<ArrayBuffer>) : new Uint8Array(content);
}
