// These addresses have no pages yet: the screen stays empty until the user goes back.
export const FeedPage = () => null;
export const PersonasPage = () => null;
