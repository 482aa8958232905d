import { parseRecord } from "@/core/shared/json";
import { keyValue } from "@/platform/keyValue";

/** How far the choice of the app's starting mode has come for one user. */
export interface OnboardingModeProgress {
  status: "pending" | "complete";
  beingId: string;
}

const keyOf = (userId: string) => `ostrel_onboarding_mode_v1_${userId}`;

export async function loadOnboardingModeProgress(userId: string): Promise<OnboardingModeProgress | null> {
  const stored = parseRecord(await keyValue.get(keyOf(userId)));
  if (!stored) return null;
  const { status, beingId } = stored;
  if ((status !== "pending" && status !== "complete") || typeof beingId !== "string") return null;
  return { status, beingId };
}

export async function saveOnboardingModeProgress(userId: string, progress: OnboardingModeProgress): Promise<void> {
  await keyValue.set(keyOf(userId), JSON.stringify(progress));
}
