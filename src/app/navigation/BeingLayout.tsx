import { beingRouteIdentities } from "@/core/navigation/routeIdentities";
import { AppStack } from "./AppStack";

/** Everything about one being: its own page, with those that it leads to above. */
export const BeingLayout = () => <AppStack identities={beingRouteIdentities} />;
