export { WalletPage as default } from "@/features/wallet/WalletPage";
