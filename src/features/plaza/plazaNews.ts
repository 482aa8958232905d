import { create } from "zustand";
import type { SocialPost } from "@/core/rpc/gen/companion/v1/social_pb";

interface PlazaNews {
  /** Increases when the user has published a post, so that the feed is loaded again. */
  version: number;
  /** As their own pages last had them; null once deleted. */
  posts: Readonly<Record<string, SocialPost | null>>;
}

/**
 * Changes made on the pages that were opened from the feed. The feed keeps its content and position, and only applies
 * these changes.
 */
export const usePlazaNews = create<PlazaNews>()(() => ({ version: 0, posts: {} }));

export const notePost = (id: string, post: SocialPost | null) =>
  usePlazaNews.setState(({ posts }) => ({ posts: { ...posts, [id]: post } }));

export const noteOwnPost = () =>
  usePlazaNews.setState(({ version, posts }) => ({
    version: version + 1,
    // The reloaded feed has newer data about the other posts. Deletions are kept, because the old feed is shown until
    // then.
    posts: Object.fromEntries(Object.entries(posts).filter(([, post]) => post === null)),
  }));
