import { Redirect, useLocalSearchParams } from "expo-router";
import { WalletPage } from "./WalletPage";

/** The wallet with the part first that the address names. */
export function WalletDetailsRoute() {
  const { section } = useLocalSearchParams();
  return <WalletPage section={section === "targeted" ? "targeted" : "records"} />;
}

/** The wallet's earlier address. */
export const ResonanceRedirectPage = () => <Redirect href="/wallet" />;
