import { Redirect } from "expo-router";

/** The system's look had a page of its own once; links to it lead to the gallery. */
export const SystemSkinRoute = () => <Redirect href="/skins" />;
