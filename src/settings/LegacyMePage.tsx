import { Redirect, type Href } from "expo-router";

/** The old address of the settings. */
export const LegacyMePage = () => <Redirect href={"/settings" as Href} />;
