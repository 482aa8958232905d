export { LegacyOnboardingRoutePage as default } from "@/features/account/legacy/LegacyOnboardingRoutePage";
