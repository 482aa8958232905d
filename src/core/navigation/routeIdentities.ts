type RouteParams = Record<string, unknown> | undefined;
/** What tells one screen of a route from another; a stack holds at most one screen of each identity. */
export type RouteIdentity = (name: string, params: RouteParams) => string | undefined;

const byParameter =
  (parameter: string): RouteIdentity =>
  (_name, params) => {
    const value = params?.[parameter];
    return typeof value === "string" ? value : undefined;
  };
const byName: RouteIdentity = (name) => name;

export const shellRouteIdentities: Record<string, RouteIdentity> = {
  "theater/[cardId]": byParameter("cardId"),
  "skins/[skinId]/preview": byParameter("skinId"),
  "beings/[beingId]": byParameter("beingId"),
};

export const beingRouteIdentities: Record<string, RouteIdentity> = {
  models: byName,
  skills: byName,
  "memories/index": byName,
};
