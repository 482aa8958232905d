import { create } from "@bufbuild/protobuf";
import { Code, ConnectError } from "@connectrpc/connect";
import { ProductSurveyStateSchema, type ProductSurveyState } from "@/core/rpc/gen/companion/v1/companion_pb";
import { changeOnce } from "@/core/rpc/once";
import { askServer } from "@/session/server/askServer";
import { session } from "@/session/state";
import type { SurveyAnswers } from "./surveyRules";

/** Limits every call, because the user can't leave the form while one runs. */
export const SURVEY_DEADLINE_MS = 15_000;

/** Counts only the time during which the form was in front. */
export class ActiveTime {
  private gathered = 0;
  private since: number | null = null;

  constructor(private readonly now: () => number) {}

  run(isRunning: boolean): void {
    this.gather();
    this.since = isRunning ? this.now() : null;
  }
  /** Whole milliseconds since the last successful save. */
  read(): number {
    this.gather();
    return Math.floor(this.gathered);
  }
  take(told: number): void {
    this.gathered -= told;
  }
  clear(): void {
    this.gather();
    this.gathered = 0;
  }
  private gather(): void {
    if (this.since === null) return;
    const now = this.now();
    this.gathered += now - this.since;
    this.since = now;
  }
}

/** Returns the same text for the same choices, in whatever order the questions were answered. */
const contentOf = ({ answers, submittedAt }: ProductSurveyState) =>
  JSON.stringify([
    submittedAt !== "",
    Object.entries(answers)
      .map(([id, { choices }]) => [id, choices])
      .sort(),
  ]);

type SaveResult = { kind: "saved"; state: ProductSurveyState } | { kind: "conflict" | "failed" | "skipped" };

/**
 * Saves the answers of one open form, one save after the other: each needs the revision that the one before returned.
 */
export class SurveySaves {
  private last: Promise<unknown> = Promise.resolve();
  private isClosed = false;
  hasConflict = false;

  constructor(
    private readonly surveyId: string,
    private state: ProductSurveyState,
    private readonly time: ActiveTime,
  ) {}

  /** Prevents further saves. A running one still finishes. */
  close(): void {
    this.isClosed = true;
  }

  save(answers: SurveyAnswers, submit = false): Promise<SaveResult> {
    return this.queue(async (): Promise<SaveResult> => {
      if (this.hasConflict || this.state.submittedAt || this.isClosed) return { kind: "skipped" };
      const elapsed = this.time.read();
      const { surveyId, state } = this;
      const request = { surveyId, answers, dismiss: true, submit, elapsedMs: BigInt(elapsed) };
      const answer = await askServer(
        (client) =>
          changeOnce({
            about: ["survey", session().userId, surveyId],
            seen: state,
            wanted: create(ProductSurveyStateSchema, { answers, submittedAt: submit ? "now" : "" }),
            contentOf,
            send: ({ revision }) => client.saveProductSurvey({ ...request, expectedRevision: revision }),
            read: () => client.getProductSurvey({ surveyId }),
          }),
        SURVEY_DEADLINE_MS,
      );
      if (answer.kind === "answered") {
        this.time.take(elapsed);
        this.state = answer.data;
        return { kind: "saved", state: answer.data };
      }
      if (answer.kind === "failed" && ConnectError.from(answer.failure).code === Code.Aborted) {
        this.hasConflict = true;
        return { kind: "conflict" };
      }
      return { kind: "failed" };
    });
  }

  /** Resolves a conflict by continuing with the server's answers. Returns null when the server can't be reached. */
  reload(): Promise<ProductSurveyState | null> {
    return this.queue(async () => {
      const { surveyId } = this;
      const answer = await askServer((client) => client.getProductSurvey({ surveyId }), SURVEY_DEADLINE_MS);
      if (answer.kind !== "answered") return null;
      this.state = answer.data;
      this.hasConflict = false;
      this.time.clear();
      return answer.data;
    });
  }

  private queue<Result>(step: () => Promise<Result>): Promise<Result> {
    const result = this.last.then(step);
    this.last = result;
    return result;
  }
}
