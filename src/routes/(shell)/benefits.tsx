export { GrowthBenefitsPage as default } from "@/features/wallet/GrowthBenefitsPage";
