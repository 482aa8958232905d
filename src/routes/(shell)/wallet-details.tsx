export { WalletDetailsRoute as default } from "@/features/wallet/WalletDetailsRoute";
