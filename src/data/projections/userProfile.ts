import { getTableColumns } from "drizzle-orm";
import { companionDatabase } from "@/data/database";
import { observeQuery } from "@/data/database/observe";
import { users } from "@/data/database/schema";

/** The signed-in user. */
export interface LocalUserProfile {
  userId: string;
  email: string;
  phone: string;
  timeZone: string;
  preferredName: string;
  preferenceText: string;
  allowHistoricalMessageEditing: boolean;
  proactiveMessagesDisabled: boolean;
  chatBubbleSkin: string;
  avatarRef: string;
  minorModePromptPending: boolean;
  minorModePromptBackfilled: boolean;
  minorModeEnabled: boolean;
  minorModePasswordConfigured: boolean;
  /** Epoch milliseconds; 0 or less while onboarding isn't complete. */
  appOnboardingCompletedAt: bigint;
  legacyAccount: boolean;
  betaPartner: boolean;
}

const { sharePreferencesWithBeings, ...columns } = getTableColumns(users);
const userRows = () => companionDatabase.db.select(columns).from(users).limit(1);
type UserRow = Awaited<ReturnType<typeof userRows>>[number];

function localUserProfileFromModel(row: UserRow | undefined): LocalUserProfile | null {
  if (!row) return null;
  const { id, appOnboardingCompletedAt, ...profile } = row;
  return { userId: id, ...profile, appOnboardingCompletedAt: BigInt(Math.trunc(appOnboardingCompletedAt)) };
}

/** Null while no profile is stored. */
export async function readLocalUserProfile(): Promise<LocalUserProfile | null> {
  const [row] = await userRows();
  return localUserProfileFromModel(row);
}

/** Calls the listener at once and after every change; gives the function that ends it. */
export function observeLocalUserProfile(listener: (profile: LocalUserProfile | null) => void): () => void {
  const watched = Object.keys(columns) as (keyof UserRow)[];
  return observeQuery(userRows(), ([row]) => listener(localUserProfileFromModel(row)), { columns: watched });
}
