export { FreeBenefitsPage as default } from "@/features/wallet/FreeBenefitsPage";
