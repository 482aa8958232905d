/*
 * Runs the public wall: users publish posts with pictures, comment on them, page through both and
 * delete their own. Posts live in one map per server, keyed by id, and each holds its comments, so
 * deleting a post takes its comments along. `write` checks and builds both kinds of content;
 * `asPost` and `asComment` turn them into messages for the device only when they are returned.
 */
import { create } from "@bufbuild/protobuf";
import { Code } from "@connectrpc/connect";
import {
  SocialCommentSchema,
  SocialPostSchema,
  type PublishSocialContentRequest,
  type SocialAttachment,
} from "@/core/rpc/gen/companion/v1/social_pb";
import { sha256, type Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import { actorOf, keepSocialFile } from "./social";

interface Content {
  id: string;
  author: Account;
  text: string;
  attachments: ReturnType<typeof keepSocialFile>[];
  createdAt: number;
}
interface Post extends Content {
  comments: Content[];
  /** Shown only to users whose app is in this language. */
  language?: string;
}

const PAGE_SIZE = 8;
const LONGEST_TEXT = 5_000;

const postsOf = keptWith((_server: Companion) => new Map<string, Post>());

const shown = ({ id, author, text, attachments, createdAt }: Content) => ({
  id,
  text,
  author: actorOf(author),
  attachments: attachments as SocialAttachment[],
  createdAt: BigInt(createdAt),
});
const asPost = (post: Post) => create(SocialPostSchema, { ...shown(post), commentCount: post.comments.length });
const asComment = (comment: Content) => create(SocialCommentSchema, shown(comment));

function requirePost(server: Companion, id: string): Post {
  const post = postsOf(server).get(id);
  if (!post) throw refusal("social.notFound", Code.NotFound);
  return post;
}

type Draft = Pick<PublishSocialContentRequest, "text"> & {
  images: { id?: string; fileName: string; mimeType: string; content: Uint8Array }[];
};

function write(server: Companion, author: Account, { text, images }: Draft, createdAt = Date.now()): Content {
  // Blank text is allowed only with a picture, and exactly 5,000 UTF-16 units still pass. The
  // check comes first, so that refused content never reaches `keepSocialFile`.
  if ((!text.trim() && images.length === 0) || text.length > LONGEST_TEXT) throw refusal("social.invalid");
  const attachments = images.map((image) => keepSocialFile(server, image));
  return { id: server.newId(), author, text, attachments, createdAt };
}

export function publishPost(
  server: Companion,
  author: Account,
  draft: Draft,
  createdAt?: number,
  language?: string,
): Post {
  const post: Post = { ...write(server, author, draft, createdAt), comments: [], language };
  postsOf(server).set(post.id, post);
  return post;
}

export function publishComment(server: Companion, author: Account, postId: string, draft: Draft, createdAt?: number) {
  const comment = write(server, author, draft, createdAt);
  requirePost(server, postId).comments.push(comment);
  return comment;
}

/** The next page of a list in which `cursor` names the last item that the device has. */
function pageOf<Item extends { id: string }>(items: Item[], cursor: string) {
  // An unknown cursor gives -1 + 1 = 0 and so the first page again, just as an empty one does.
  const start = cursor ? items.findIndex(({ id }) => id === cursor) + 1 : 0;
  const page = items.slice(start, start + PAGE_SIZE);
  // Of 20 items, a cursor at index 7 gives 8 to 15 and a next cursor, since 16 < 20; the page
  // after that holds 16 to 19 and ends with an empty cursor. When more follows, the page is full,
  // so `at(-1)` exists.
  return { page, nextCursor: start + PAGE_SIZE < items.length ? page.at(-1)!.id : "" };
}

/**
 * The same seed and id give the same hash, so the shuffled order stays the same from page to page.
 */
const place = (seed: string, id: string) => sha256(Buffer.from(`${seed} ${id}`));

export const plaza: Feature = {
  calls: {
    listSocialPosts({ seed: given, cursor }, { server, account }) {
      // The reply returns the seed; the device has to send it back with the cursor, or the older
      // posts are shuffled anew.
      const seed = given || server.newId();
      // New posts come first, so that users see what they have just written. Older posts are shuffled by the seed.
      const isFresh = ({ createdAt }: Post) => Date.now() - createdAt < 10 * 60_000;
      // A map keeps the order of insertion, so reversing puts the latest published first. A post
      // in `zh` also reaches an app set to `zh-CN`, because only the beginning is compared.
      const posts = [...postsOf(server).values()]
        .filter(({ language }) => !language || account.language.startsWith(language))
        .reverse();
      const older = posts
        .filter((post) => !isFresh(post))
        .sort((one, other) => (place(seed, one.id) < place(seed, other.id) ? -1 : 1));
      const { page, nextCursor } = pageOf([...posts.filter(isFresh), ...older], cursor);
      return { posts: page.map(asPost), seed, nextCursor };
    },
    getSocialPost: ({ id }, { server }) => asPost(requirePost(server, id)),
    listSocialComments({ postId, cursor }, { server }) {
      const { page, nextCursor } = pageOf(requirePost(server, postId).comments, cursor);
      return { comments: page.map(asComment), nextCursor };
    },
    publishSocialPost: (request, { server, account }) =>
      account.once(request.id, () => asPost(publishPost(server, account, request))),
    publishSocialComment: (request, { server, account }) =>
      account.once(request.id, () => asComment(publishComment(server, account, request.postId, request))),
    deleteSocialPost({ id }, { server, account }) {
      if (requirePost(server, id).author !== account) throw refusal("social.forbidden", Code.PermissionDenied);
      postsOf(server).delete(id);
      return {};
    },
    deleteSocialComment({ id }, { server, account }) {
      // A comment doesn't know its post, so the posts are searched for the one that holds it.
      const post = [...postsOf(server).values()].find(({ comments }) => comments.some((comment) => comment.id === id));
      const comment = post?.comments.find((one) => one.id === id);
      if (!post || !comment) throw refusal("social.notFound", Code.NotFound);
      if (comment.author !== account) throw refusal("social.forbidden", Code.PermissionDenied);
      post.comments = post.comments.filter((one) => one !== comment);
      return {};
    },
  },
};
