import { router, useCurrentRouteInfo, type Href } from "expo-router";
import { useEffect } from "react";
import { usePageLeft } from "@/core/navigation/usePageLeft";
import { currentSession } from "@/core/sessionGuard";
import { systemClock } from "@/platform/clock";
import { useScreenFocused } from "@/slots/seam/screenFocus";
import type { Job } from "./job";
import { tellElsewhere } from "./tellElsewhere";

/*
 * For work that goes on after the user has left the page that began it, such as reading a document, which takes minutes
 * and is paid for.
 *
 *   const reading = createJob();
 *
 *   const job = useJob(reading);
 *   job.isRunning ? <Reading since={job.since} /> : <Choose onPress={…} />
 *
 *   void job.start({ run: () => read(file), explain: reasonOf, done: () => t("import.fileRead") });
 *
 * A user who comes back to the page finds the work still running, or reads why it failed. When the work is done, the
 * page opens the result; if the user is on another page, a toast offers to open it. A failure that the user has read on
 * the page isn't shown again at the next visit.
 */

interface Work {
  /** Does the work, and returns the address of the page that shows the result. */
  run(): Promise<Href>;
  /** The text about a failure; "" when the user needn't be told. */
  explain(failure: unknown): string;
  /** The text of the toast when the work is done and the user is on another page. */
  done(): string;
  /** Opens the result when the user is on the job's page. By default it opens as a new page on top. */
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
