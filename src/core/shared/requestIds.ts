import { randomUUID } from "@/platform/crypto";

export interface RememberedRequest {
  content: string;
  ids: string[];
}

/**
 * A request with the same content keeps its id until it has succeeded, so that a retry after a lost answer doesn't post
 * twice.
 *
 *   const [requests] = useState(createRequestIds);
 *   const [id, ...imageIds] = requests.idsFor([text, images.map((image) => image.clientAttachmentId)], 1 + images.length);
 *   await client.publishSocialPost({ id, … });
 *   requests.succeeded();
 *
 * To retry after a restart, store the result of `remembered()` and pass it in as `earlier`.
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
