import { router, useCurrentRouteInfo, type Href } from "expo-router";
import { useEffect } from "react";
import { usePageLeft } from "@/core/navigation/usePageLeft";
import { currentSession } from "@/core/sessionGuard";
import { systemClock } from "@/platform/clock";
import { useScreenFocused } from "@/slots/seam/screenFocus";
import type { Job } from "./job";
import { tellElsewhere } from "./tellElsewhere";

/*
 * Work that a page begins and that goes on without it, as a document that is read for minutes, and paid for.
 *
 *   const reading = createJob();
 *
 *   const job = useJob(reading);
 *   job.isRunning ? <Reading since={job.since} /> : <Choose onPress={…} />
 *
 *   void job.start({ run: () => read(file), explain: reasonOf, done: () => t("import.fileRead") });
 *
 * Whoever comes back finds it under way, or reads why it failed. Once it is done, its page leads on to the result, and
 * whoever has gone on to something else is told the way there. What was read of a failure isn't said again at the next
 * visit.
 */

interface Work {
  /** Gives the address where its result lies. */
  run(): Promise<Href>;
  /** Why it failed; "" for what needs no word. */
  explain(failure: unknown): string;
  /** What is said elsewhere once it is done. */
  done(): string;
  /** How its page leads on to the result, if not by a new page on top. */
  open?(result: Href): void;
}

export function useJob({ use, pages }: Job) {
  const state = use();
  const address = useCurrentRouteInfo()?.pathnameWithParams;
  const isInFront = useScreenFocused();
  useEffect(() => {
    if (!isInFront) return;
    const page = {};
    pages.add(page);
    return () => void pages.delete(page);
  }, [pages, isInFront]);
  const dismiss = () => use.setState({ failure: "" });
  usePageLeft(dismiss);

  async function start({ run, explain, done, open = router.navigate }: Work): Promise<void> {
    if (use.getState().isRunning) return;
    use.setState({ since: systemClock.now(), isRunning: true, failure: "" });
    const session = currentSession();
    const end = await run().then(
      (result) => ({ result, failure: "" }),
      (failure: unknown) => ({ result: undefined, failure: explain(failure) }),
    );
    if (!session.holds()) return;
    use.setState({ isRunning: false, failure: end.failure });
    const isSeen = pages.size > 0;
    if (end.result && isSeen) open(end.result);
    else if (end.result) tellElsewhere("success", done(), end.result);
    else if (end.failure && !isSeen && address) tellElsewhere("error", end.failure, address as Href);
  }

  return { ...state, start, dismiss };
}
