const refunds: Record<string, string> = {
  proactive_message: "account.resonance.gainSourceProactiveRefund",
  personality_assessment: "account.resonance.gainSourceAssessmentRefund",
};

const sources: Record<string, string> = {
  GROWTHREWARD: "growth.rewards",
  PRODUCT_SURVEY_AWARD: "account.resonance.gainSourceProductSurvey",
  DAILYCHECKINAWARD: "account.resonance.gainSourceDailyCheckIn",
};

/** The key of the text that says where Resonance came from; a refund is named by what was paid for. */
export const gainSourceLabel = (source: string, refundedUsage: string): string =>
  refunds[refundedUsage] ?? sources[source.trim().toUpperCase()] ?? "account.resonance.gainSourceReward";
