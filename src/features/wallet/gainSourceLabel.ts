const refunds: Record<string, string> = {
  proactive_message: "account.resonance.gainSourceProactiveRefund",
  personality_assessment: "account.resonance.gainSourceAssessmentRefund",
};

const sources: Record<string, string> = {
  GROWTHREWARD: "growth.rewards",
  PRODUCT_SURVEY_AWARD: "account.resonance.gainSourceProductSurvey",
  DAILYCHECKINAWARD: "account.resonance.gainSourceDailyCheckIn",
};

/** Text key for where Resonance came from. A refund is named after what had been paid for. */
export const gainSourceLabel = (source: string, refundedUsage: string): string =>
  refunds[refundedUsage] ?? sources[source.trim().toUpperCase()] ?? "account.resonance.gainSourceReward";
