/*
 * Keeps the friendships of all accounts in one list per server, and answers the calls that show or
 * change them. Two accounts share at most one entry, which goes from pending to accepted or ended
 * and is used again when somebody asks anew after the end. Each change raises the entry's version.
 * Clients send back the version they last saw, so an action based on an older state is refused.
 * Requests and answers also keep the count of unseen requests in step.
 */
import { Code } from "@connectrpc/connect";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import { countAtMost, countOneMore } from "./notifications";
import { actorOf, closeConversation, openConversation, personOf, socialRevision } from "./social";

interface Friendship {
  id: string;
  people: [Account, Account];
  state: "pending" | "accepted" | "ended";
  requester: Account;
  /**
   * Goes up by one with each change. The first request makes it 1, so 0 is free to mean that there
   * is no friendship yet.
   */
  version: number;
  requestId: string;
  conversationId: string;
}

const friendshipsOf = keptWith((_server: Companion): Friendship[] => []);

/**
 * The order of the two accounts doesn't matter, but they must differ: given the same account
 * twice, this finds whichever friendship of that account comes first.
 */
const between = (server: Companion, one: Account, other: Account) =>
  friendshipsOf(server).find(({ people }) => people.includes(one) && people.includes(other));

const seenBy = (viewer: Account, friendship: Friendship) => ({
  id: friendship.id,
  state: friendship.state,
  requesterId: actorOf(friendship.requester).id,
  peer: actorOf(friendship.people.find((person) => person !== viewer)!),
  version: BigInt(friendship.version),
  requestId: friendship.requestId,
  conversationId: friendship.conversationId,
});

function requestFriendship(server: Companion, requester: Account, peer: Account, requestId: string): Friendship {
  const known = between(server, requester, peer);
  const friendship: Friendship = known ?? {
    id: server.newId(),
    people: [requester, peer],
    state: "pending",
    requester,
    version: 0,
    requestId,
    conversationId: "",
  };
  if (!known) friendshipsOf(server).push(friendship);
  // Runs for new and known entries alike. A new one goes from version 0 to 1; one that ended at
  // version 3 becomes pending again at 4, possibly with the other person as requester.
  Object.assign(friendship, { state: "pending", requester, requestId, version: friendship.version + 1 });
  countOneMore(server, peer, "friend_requests");
  return friendship;
}

/** Changes a friendship. An answered request no longer counts as unseen, whichever device answered it. */
function change(server: Companion, friendship: Friendship, changes: Pick<Friendship, "state"> & Partial<Friendship>) {
  Object.assign(friendship, { ...changes, version: friendship.version + 1 });
  for (const person of friendship.people) {
    // Counts the requests that still wait for this person's answer, leaving out those the person
    // sent. This has to follow the assignment above, or the request just answered would still
    // count as open.
    const open = friendshipsOf(server).filter(
      ({ people, state, requester }) => people.includes(person) && state === "pending" && requester !== person,
    );
    countAtMost(server, person, "friend_requests", open.length);
  }
}

function acceptFriendship(server: Companion, friendship: Friendship): string {
  const conversationId = openConversation(server, ...friendship.people).id;
  change(server, friendship, { state: "accepted", conversationId });
  return conversationId;
}

/** Gives the id of their conversation. */
export const befriend = (server: Companion, one: Account, other: Account) =>
  acceptFriendship(server, between(server, one, other) ?? requestFriendship(server, one, other, server.newId()));

export const askForFriendship = (server: Companion, requester: Account, peer: Account) =>
  void requestFriendship(server, requester, peer, server.newId());

export const friends: Feature = {
  calls: {
    getSocialProfile({ id }, { server, account }) {
      const person = id ? personOf(server, id) : account;
      if (!person) throw refusal("social.notFound", Code.NotFound);
      const friendship = between(server, account, person);
      return {
        actor: actorOf(person),
        me: actorOf(account),
        relationship: person !== account && friendship ? seenBy(account, friendship) : undefined,
      };
    },
    listSocialFriends(_request, { server, account }) {
      const mine = friendshipsOf(server).filter(({ people, state }) => people.includes(account) && state !== "ended");
      return { friends: mine.map((friendship) => seenBy(account, friendship)), me: actorOf(account) };
    },
    mutateSocialFriend({ peerId, action, requestId, expectedVersion }, { server, account }) {
      const peer = personOf(server, peerId);
      if (!peer || peer === account) throw refusal("social.notFound", Code.NotFound);
      const friendship = between(server, account, peer);
      const answer = () => ({ requiredRevision: socialRevision(account) });
      // A repeat of a request that already went through. It has to be caught before the version
      // check, because the first one raised the version and the repeat still carries the old
      // number.
      if (action === "request" && friendship?.requestId === requestId) return answer();
      // If the client saw version 1 and the peer's answer has made it 2, an action that expects 1
      // stops here.
      if (BigInt(friendship?.version ?? 0) !== expectedVersion) throw refusal("social.conflict", Code.Aborted);

      // Only the person who was asked can accept or reject. For the requester, a pending
      // friendship allows no action, so each ends in the refusal below.
      const isIncoming = friendship?.state === "pending" && friendship.requester === peer;
      if (action === "request" && (!friendship || friendship.state === "ended")) {
        requestFriendship(server, account, peer, requestId);
      } else if (action === "accept" && isIncoming) acceptFriendship(server, friendship);
      else if ((action === "reject" && isIncoming) || (action === "remove" && friendship?.state === "accepted")) {
        change(server, friendship, { state: "ended" });
        closeConversation(server, account, peer);
      } else throw refusal("social.forbidden", Code.PermissionDenied);
      server.tell(peer, { type: "resource_changed", resource: "social_friends" });
      return answer();
    },
  },
};
