export { accountIdentifier, accountName } from "./accountIdentifier";
export { GrowthDailyFeedback } from "./GrowthDailyFeedback";
export { ProfileBenefitsCard } from "./ProfileBenefitsCard";
export { useGrowthKeptFresh } from "./useGrowthKeptFresh";
