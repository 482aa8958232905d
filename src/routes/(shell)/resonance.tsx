export { ResonanceRedirectPage as default } from "@/features/wallet/WalletDetailsRoute";
