import { Redirect } from "expo-router";

/** The earlier address of the system's look. Links to it lead to the gallery. */
export const SystemSkinRoute = () => <Redirect href="/skins" />;
