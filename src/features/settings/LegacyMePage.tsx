import { Redirect } from "expo-router";

/** The old address of the settings. */
export const LegacyMePage = () => <Redirect href="/settings" />;
