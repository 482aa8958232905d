// Nothing stands at these addresses yet: whoever comes here stays until they go back.
export const FeedPage = () => null;
export const PersonasPage = () => null;
