import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, refusal, type Feature } from "../../feature";

const BUCKET_MS = 6 * 60 * 60 * 1000;
const BUCKETS = 28;
/** The Resonance that every account begins with. */
const OPENING = 1_000n;

interface Movement {
  id: string;
  time: number;
  /** Negative when it was spent. */
  amount: bigint;
  source: string;
  refundedUsage: string;
}

/** What an account has, and what can be spent on a single model only. */
const walletOf = keptWith((_account: Account) => ({
  movements: [] as Movement[],
  targeted: new Map([["lumen-3-swift", 500n]]),
}));

const balanceAt = (account: Account, time: number) =>
  walletOf(account).movements.reduce((sum, one) => (one.time <= time ? sum + one.amount : sum), OPENING);

type Details = { source?: string; refundedUsage?: string; time?: number };

/** Gives Resonance, or takes it with a negative amount, and tells the devices. */
export function moveResonance(
  server: Companion,
  account: Account,
  amount: bigint,
  { source = "", refundedUsage = "", time = Date.now() }: Details = {},
): void {
  const { movements } = walletOf(account);
  movements.push({ id: server.newId(), time, amount, source, refundedUsage });
  movements.sort((one, other) => one.time - other.time);
  server.tell(account, { type: "resource_changed", resource: "wallet" });
}

/** What a reply costs: more for a longer one and a dearer model. Users without Resonance still get answers. */
export function payForReply(server: Companion, account: Account, model: { id: string; price: string }, text: string) {
  const cost = BigInt(Math.max(1, Math.ceil(([...text].length * Number(model.price)) / 100)));
  const { targeted } = walletOf(account);
  const held = targeted.get(model.id) ?? 0n;
  const fromTargeted = held < cost ? held : cost;
  if (fromTargeted > 0n) targeted.set(model.id, held - fromTargeted);
  const available = balanceAt(account, Date.now());
  const left = cost - fromTargeted;
  moveResonance(server, account, -(left < available ? left : available));
}

export const hasSpent = (account: Account) => walletOf(account).movements.some(({ amount }) => amount < 0n);

export const balance: Feature = {
  calls: {
    getResonanceBalance: (_, { account }) => ({
      availableBalance: balanceAt(account, Date.now()),
      targetedBalances: [...walletOf(account).targeted]
        .filter(([, availableBalance]) => availableBalance > 0n)
        .map(([modelId, availableBalance]) => ({ modelId, availableBalance })),
    }),
    getResonanceBalanceHistory(_, { account }) {
      const current = Math.floor(Date.now() / BUCKET_MS);
      const points = Array.from({ length: BUCKETS }, (_, place) => {
        const start = (current - BUCKETS + 1 + place) * BUCKET_MS;
        const reached = balanceAt(account, start + BUCKET_MS - 1);
        return { bucketStart: BigInt(start), balance: reached, netChange: reached - balanceAt(account, start - 1) };
      });
      return { points };
    },
    /** Newest first; the token is the record that the page before ended with. */
    listResonanceGainRecords({ pageSize, pageToken }, { account }) {
      const gains = walletOf(account)
        .movements.filter(({ amount }) => amount > 0n)
        .toReversed();
      const start = pageToken ? gains.findIndex(({ id }) => id === pageToken) + 1 : 0;
      if (pageToken && start === 0) throw refusal("wallet.unknownPage");
      const page = gains.slice(start, start + (pageSize || 20));
      return {
        gainRecords: page.map(({ time, ...gain }) => ({ ...gain, createdAt: BigInt(time) })),
        nextPageToken: start + page.length < gains.length ? page.at(-1)!.id : "",
      };
    },
  },
};
