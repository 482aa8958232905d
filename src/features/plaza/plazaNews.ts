import { create } from "zustand";
import type { SocialPost } from "@/core/rpc/gen/companion/v1/social_pb";

interface PlazaNews {
  /** Grows when the user has posted: the feed begins anew. */
  version: number;
  /** As their own pages last had them; null once deleted. */
  posts: Readonly<Record<string, SocialPost | null>>;
}

/**
 * What happened on the pages behind the feed. The feed itself stays as it was left, with the reader's place in it, and
 * only takes over what has changed.
 */
export const usePlazaNews = create<PlazaNews>()(() => ({ version: 0, posts: {} }));

export const notePost = (id: string, post: SocialPost | null) =>
  usePlazaNews.setState(({ posts }) => ({ posts: { ...posts, [id]: post } }));

export const noteOwnPost = () =>
  usePlazaNews.setState(({ version, posts }) => ({
    version: version + 1,
    // The next feed knows the others better. The one until then still has what was deleted.
    posts: Object.fromEntries(Object.entries(posts).filter(([, post]) => post === null)),
  }));
