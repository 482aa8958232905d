import { t } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import type { HippocampusState } from "@/core/rpc/gen/companion/v1/companion_pb";
import { createRequestIds } from "@/core/shared/requestIds";
import type { Exchange } from "../hippocampus/exchange";
import type { HippocampusParts, ViewStore } from "../hippocampus/view";
import { posterFileName, posterLabels, type PosterItem } from "./poster";

const ASSESSMENT_MS = 190_000;

const newestResult = (data: HippocampusState, questionnaireId: string): string | undefined =>
  questionnaireId
    ? data.assessmentHistory.find((run) => run.questionnaireId === questionnaireId)?.id
    : data.assessment?.id;

/** The tests that a being takes, and the posters that tell of them. */
export function createAssessments(
  { beingId, clock, ...parts }: HippocampusParts,
  { getState: get, setState: set }: ViewStore,
  exchange: Exchange,
) {
  const requests = createRequestIds();

  /**
   * Runs a test. `allowPaid` means that the user has agreed to the shown prices. After a lost answer, a retry isn't
   * charged again.
   */
  async function assess(allowPaid: boolean): Promise<void> {
    const { data, questionnaireId } = get();
    if (!data || exchange.isActing()) return;
    const before = newestResult(data, questionnaireId);
    const prices = {
      quotedInputPrice: data.assessmentInputPrice,
      quotedOutputPrice: data.assessmentOutputPrice,
    };
    const requestId = requests.idFor(questionnaireId);
    const request = { beingId, requestId, language: parts.language(), allowPaid, questionnaireId, ...prices };
    await exchange.act({
      action: "assessment",
      call: (client) => client.assessBeingPersonality(request, { timeoutMs: ASSESSMENT_MS }),
      deadlineMs: ASSESSMENT_MS,
      isDone: (fresh) => newestResult(fresh, questionnaireId) !== before,
      onDone: requests.succeeded,
      onRefused: requests.succeeded,
    });
  }

  async function sharePoster(
    item: PosterItem | undefined,
    name: string,
    questionId = "",
    includeAnswer = false,
    includeIdentity = false,
  ): Promise<void> {
    if (!item || get().isSharing) return;
    const { visit } = get();
    set({ isSharing: true, message: "", messageTab: "personality" });
    const labels = posterLabels(item.typeCode, name, t);
    const poster = { beingId, assessmentId: item.id, questionId, includeAnswer, includeIdentity, labels };
    const answer = await parts.ask(async (client) => {
      const { png } = await client.renderPersonalityPoster(poster);
      return parts.savePoster(png, posterFileName(item.typeCode, clock.now()));
    });
    set({ isSharing: false });
    if (get().visit !== visit) return;
    if (answer.kind === "answered") set({ posterUri: answer.data });
    if (answer.kind === "failed") {
      set({ message: companionRPCErrorMessage(answer.failure, "hippocampus.posterFailed") });
    }
  }

  return {
    assess,
    sharePoster,
    openQuestionnaire: (questionnaireId: string) => set({ questionnaireId }),
    closePoster: () => set({ posterUri: "" }),
  };
}
