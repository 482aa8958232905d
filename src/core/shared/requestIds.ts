import { randomUUID } from "@/platform/crypto";

/**
 * Same content, same request id, until it has succeeded: whoever tries again after a lost answer doesn't post twice.
 *
 *   const [requests] = useState(createRequestIds);
 *   const [id, ...imageIds] = requests.idsFor([text, images.map((image) => image.clientAttachmentId)], 1 + images.length);
 *   await client.publishSocialPost({ id, … });
 *   requests.succeeded();
 */
export function createRequestIds() {
  let remembered = { content: "", ids: [] as string[] };

  function idsFor(content: unknown, count: number): string[] {
    const text = JSON.stringify(content, (_, value: unknown) => (typeof value === "bigint" ? String(value) : value));
    if (text !== remembered.content) remembered = { content: text, ids: [] };
    while (remembered.ids.length < count) remembered.ids.push(randomUUID());
    return remembered.ids.slice(0, count);
  }

  return {
    idsFor,
    idFor: (content: unknown): string => idsFor(content, 1)[0]!,
    /** The next request is a new one, even with the same content. */
    succeeded(): void {
      remembered = { content: "", ids: [] };
    },
  };
}
