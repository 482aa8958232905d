import { useCallback, useEffect, useRef, useState } from "react";
import { feedback, showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { currentSession } from "@/core/sessionGuard";
import { askServer } from "@/session/askServer";
import { reachRevision } from "@/session/saving";
import { session } from "@/session/state";
import { useScreenFocused } from "@/slots/seam/screenFocus";

/*
 * Save, wait until the device has the change, and leave: but only while the page is still the one on top, so that
 * nobody who has gone on meanwhile is thrown back.
 *
 *   const { isSaving, failure, save } = useSaveAndLeave(goBack);
 *   <Button disabled={isSaving} onPress={() => save((client) => client.updateBeingSkill(draft), "skill.saveFailed")} />
 *
 * One save at a time. `failure` stays beside the form until the next try; the toast comes by itself.
 */

/** What a change answers; `ok: false` is a refusal without a reason. */
interface Saved {
  ok?: boolean;
  requiredRevision?: bigint;
}

export function useSaveAndLeave(leave: () => void) {
  const [state, setState] = useState({ isSaving: false, failure: "" });
  const page = useRef({ leave, isOnTop: false });
  const running = useRef(false);
  const toast = useRef(0);
  const isOnTop = useScreenFocused();
  useEffect(() => {
    page.current = { leave, isOnTop };
  });
  useEffect(
    () => () => {
      page.current.isOnTop = false;
    },
    [],
  );

  /** Resolves to whether the server has the change. */
  const save = useCallback(
    async (run: (client: CompanionClient) => Promise<Saved>, failureKey: string): Promise<boolean> => {
      if (running.current) return false;
      running.current = true;
      // Otherwise it would still speak of a failure when this try has gone well.
      feedback.remove(toast.current);
      setState({ isSaving: true, failure: "" });
      const guard = currentSession();
      const answer = await askServer(run);
      const isSaved = answer.kind === "answered" && answer.data.ok !== false;
      if (isSaved) {
        // The change is safe on the server: a device that can't catch up now says so and goes on.
        await reachRevision(session().accessToken ?? "", answer.data.requiredRevision ?? 0n).catch(() => {
          if (guard.holds()) showFeedback({ kind: "warning", text: t("errors.local.savedOffline") });
        });
      }
      running.current = false;
      if (answer.kind === "ended" || !guard.holds()) return false;
      const failure = isSaved ? "" : companionRPCErrorMessage(answer.kind === "failed" && answer.failure, failureKey);
      setState({ isSaving: false, failure });
      if (failure) toast.current = showFeedback({ kind: "error", text: failure });
      else if (page.current.isOnTop) page.current.leave();
      return isSaved;
    },
    [],
  );

  return { ...state, save };
}
