import { create } from "zustand";

interface SurveyInvitation {
  userId: string;
  label: string;
  open(): void;
  close(): void;
}

/** What the running survey shows in the chats' drawer; null when there is nothing to answer. */
export const useSurveyBanner = create<{ banner: SurveyInvitation | null }>()(() => ({ banner: null }));
