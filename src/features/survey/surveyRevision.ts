import { create } from "zustand";

/** Rises when the account's survey may have changed. */
export const useSurveyRevision = create<{ revision: number }>()(() => ({ revision: 0 }));

export const invalidateSurvey = () => useSurveyRevision.setState(({ revision }) => ({ revision: revision + 1 }));
