import type { Questionnaire } from "@/core/rpc/gen/companion/v1/companion_pb";

/** Resonance per million tokens. */
export const prices = { assessmentInputPrice: "12", assessmentOutputPrice: "36" };

export const questionnaires = (_language: string): Omit<Questionnaire, "$typeName">[] => [];
