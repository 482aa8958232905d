import { randomUUID } from "@/platform/crypto";

export interface RememberedRequest {
  content: string;
  ids: string[];
}

/**
 * Same content, same request id, until it has succeeded: whoever tries again after a lost answer doesn't post twice.
 *
 *   const [requests] = useState(createRequestIds);
 *   const [id, ...imageIds] = requests.idsFor([text, images.map((image) => image.clientAttachmentId)], 1 + images.length);
 *   await client.publishSocialPost({ id, … });
 *   requests.succeeded();
 *
 * What was `remembered` can be handed on, for a second try after a restart.
 */
export function createRequestIds(earlier: RememberedRequest = { content: "", ids: [] }) {
  let remembered = earlier;

  function idsFor(content: unknown, count: number): string[] {
    const text = JSON.stringify(content, (_, value: unknown) => (typeof value === "bigint" ? String(value) : value));
    if (text !== remembered.content) remembered = { content: text, ids: [] };
    while (remembered.ids.length < count) remembered.ids.push(randomUUID());
    return remembered.ids.slice(0, count);
  }

  return {
    idsFor,
    idFor: (content: unknown): string => idsFor(content, 1)[0]!,
    remembered: () => remembered,
    /** The next request is a new one, even with the same content. */
    succeeded(): void {
      remembered = { content: "", ids: [] };
    },
  };
}
