export interface PhoneChatPreference {
  pinned?: boolean;
  muted: boolean;
}

const notLoaded: { ready: boolean; byBeing: Record<string, PhoneChatPreference> } = { ready: false, byBeing: {} };

/** The signed-in user's choices for each being's phone conversation. There is no phone yet, so none are ever loaded. */
export const usePhoneChatPreferences = () => notLoaded;
