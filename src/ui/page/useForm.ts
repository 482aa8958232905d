import { useCurrentRouteInfo, type Href } from "expo-router";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { feedback, showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";
import { usePageLeft } from "@/core/navigation/usePageLeft";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage, isUnanswered } from "@/core/rpc/failureTexts";
import { takeBackAsDone } from "@/core/rpc/toldFailures";
import { currentSession } from "@/core/sessionGuard";
import { askServer } from "@/session/askServer";
import { reachRevision } from "@/session/saving";
import { useScreenFocused } from "@/slots/seam/screenFocus";
import { isSame, untouched, useChanges, withTaken, type Changes } from "./changes";
import { tellElsewhere } from "./tellElsewhere";

/*
 * Every form whose changes count once they are saved.
 *
 *   const form = useForm({ about: ["prompts"], stored: prompts, goBack });
 *
 *   <ProductTextField value={form.draft.codex} onChangeText={(codex) => form.change({ codex })} />
 *   <SaveButton isDirty={form.isChanged} isSaving={form.isSaving} onPress={save} />
 *   <UnsavedDialog {...form.question} onSave={save} />
 *
 *   const save = () => form.save((client, edits) => client.setPrompts(edits), "prompts.saveFailed");
 *
 * It holds only what the user has changed; the rest follows the server. The changes belong to what the form is about, not
 * to the page. One can leave while they are being saved: whoever comes back finds the save still running, and whoever is
 * elsewhere when it fails is told so there, and finds everything as it was. What is changed during a save stays, too.
 *
 * All of it ends with the last page about the thing: the next visit begins anew. Only what nobody has decided about waits,
 * since another page's work has taken that page away.
 */

/** What a change answers. */
interface Saved {
  /** `false` is a refusal. */
  ok?: boolean;
  /** Why it was refused, if that is known. */
  reason?: string;
  /** It got no answer: the server may have it. */
  isInDoubt?: boolean;
  /** The page says so itself while it is in front. */
  isShown?: boolean;
  requiredRevision?: bigint;
}

/** The forms that are before the user's eyes. */
const inFront = new Set<string>();
/** The open pages, each with the key of what its form is about. */
const pages = new Map<object, string>();

interface FormOptions<Fields, Source> {
  /** What the form changes, for example `["being", beingId]`. */
  about: readonly unknown[];
  /** The fields without the user's changes. */
  stored: Fields;
  /** What `stored` is made from, where the server wants to know which state was changed. */
  source?: Source;
  /** Each save makes another thing: the next begins with the stored fields again. */
  isNew?: boolean;
  /** In place of comparing each field with the stored one. */
  hasChanges?(edits: Partial<Fields>): boolean;
  /** The changes live as long as what the form is about: whoever leaves finds them again, and isn't asked. */
  isKept?: boolean;
  /** Where the page leads once its changes are saved. */
  goBack?(): void;
}

interface SaveOptions {
  patienceMs?: number;
  /** What a page in front does then in place of leaving, if nothing was changed meanwhile and its user wasn't about to. */
  onSaved?(): void;
}

export function useForm<Fields extends object, Source = unknown>(options: FormOptions<Fields, Source>) {
  const { about, stored: known, source, isNew = false, hasChanges, isKept = false, goBack = () => undefined } = options;
  const key = JSON.stringify(about);
  const changes = useChanges((all) => all[key]) ?? untouched;
  const edits = changes.edits as Partial<Fields>;
  const isSaving = changes.saving !== undefined;
  const update = (change: Partial<Changes>) =>
    useChanges.setState((all) => ({ [key]: { ...(all[key] ?? untouched), ...change } }));
  const current = () => useChanges.getState()[key] ?? untouched;

  // What the server has taken shows until the server itself tells of it.
  const [taken, setTaken] = useState<{ key: string; fields: Partial<Fields>; before: Fields }>();
  const stored = taken?.key === key ? withTaken(known, taken) : known;

  const isStored = (field: string, value: unknown) => isSame(value, (stored as Record<string, unknown>)[field]);
  const differ = (edits: Partial<Fields>) =>
    hasChanges ? hasChanges(edits) : Object.entries(edits).some((edit) => !isStored(...edit));
  const isChanged = differ(edits);
  const guard = useLeaveGuard(isChanged && !isKept && changes.edits !== changes.saving);
  const address = useCurrentRouteInfo()?.pathnameWithParams;
  const isOnTop = useScreenFocused();
  const page = useRef({ isOnTop: false, isAsking: false, differ, leave: () => {} });
  useEffect(() => {
    page.current = { isOnTop, isAsking: guard.isAsking, differ, leave: () => guard.leave(goBack) };
  });
  const takeBackFailure = useEffectEvent(() => feedback.dismiss(current().toast));
  useEffect(() => {
    // What couldn't be saved has come back as saved after all, or was undone.
    if (!isChanged) takeBackFailure();
  }, [isChanged]);
  useEffect(() => {
    pages.set(page, key);
    return () => void pages.delete(page);
  }, [key]);
  usePageLeft(() => {
    const { edits, saving } = current();
    const isOpen = [...pages.values()].includes(key);
    if (!isOpen && !isKept && !saving && !differ(edits as Partial<Fields>)) useChanges.setState({ [key]: undefined });
  });
  useEffect(() => {
    if (!isOnTop) return;
    inFront.add(key);
    return () => {
      inFront.delete(key);
      page.current.isOnTop = false;
    };
  }, [key, isOnTop]);

  const tell = (failure: string) =>
    inFront.has(key) || !address
      ? showFeedback({ kind: "error", text: failure })
      : tellElsewhere("error", `${failure}\n${t("common.changesKept")}`, address as Href);

  /** Resolves to whether the server has the changes. */
  async function save(
    run: (client: CompanionClient, edits: Partial<Fields>) => Promise<Saved>,
    failureKey: string,
    { patienceMs, onSaved }: SaveOptions = {},
  ): Promise<boolean> {
    const { edits, saving, toast } = current();
    if (saving) return false;
    const sent: Partial<Fields> = { ...edits };
    // Otherwise it would still speak of a failure when this try has gone well.
    feedback.remove(toast);
    update({ edits: sent, saving: sent, failure: "" });
    const session = currentSession();
    const answer = await askServer((client) => run(client, sent), patienceMs);
    const isTaken = answer.kind === "answered" && answer.data.ok !== false;
    const isInDoubt =
      answer.kind === "failed" ? isUnanswered(answer.failure) : answer.kind === "answered" && answer.data.isInDoubt;
    // The changes themselves may have come back though their answer got lost.
    const isSaved = isTaken || (isInDoubt && differ(sent) && !page.current.differ(sent));
    if (isSaved && answer.kind === "failed") takeBackAsDone(answer.failure);
    if (isTaken) {
      // The change is safe on the server: a device that can't catch up now says so and goes on.
      await reachRevision(answer.data.requiredRevision ?? 0n).catch(() => {
        if (session.holds()) showFeedback({ kind: "warning", text: t("errors.local.savedOffline") });
      });
    }
    if (answer.kind === "ended" || !session.holds()) {
      if (current().saving === sent) update({ saving: undefined });
      return false;
    }
    if (!isSaved) {
      const { reason, isShown = false } = answer.kind === "answered" ? answer.data : {};
      const failure = reason || companionRPCErrorMessage(answer.kind === "failed" && answer.failure, failureKey);
      update({ saving: undefined, failure, toast: isShown && inFront.has(key) ? 0 : tell(failure) });
      return false;
    }
    const now = current().edits;
    const rest = Object.entries(now).filter(([field, value]) => value !== sent[field as keyof Fields]);
    update({ saving: undefined, edits: Object.fromEntries(rest), seen: undefined });
    if (!isNew) setTaken({ key, fields: sent, before: known });
    if (page.current.isOnTop && rest.length === 0) {
      onSaved?.();
      if (!onSaved || page.current.isAsking) page.current.leave();
    }
    return true;
  }

  const drop = () => update({ edits: current().saving ?? {}, failure: "", seen: undefined });
  return {
    draft: { ...stored, ...edits },
    edits,
    /** Something isn't on the server yet. */
    isChanged,
    isSaving,
    /** Why the last save failed, until the next one; a toast tells it as well. */
    failure: changes.failure,
    /** What the changes are made from. */
    source: (changes.seen as Source | undefined) ?? source,
    /** Without fields it only begins: with what the user sees now, though it may change before they are done. */
    change(more: Partial<Fields>) {
      const { edits, saving, seen = source } = current();
      // What was changed back follows the server again.
      const isEdit = ([field, value]: [string, unknown]) => saving || !(field in more) || !isStored(field, value);
      const next = Object.entries({ ...edits, ...more }).filter(isEdit);
      const isBegun = next.length > 0 || Object.keys(more).length === 0;
      update({ edits: Object.fromEntries(next), seen: isBegun ? seen : undefined });
    },
    save,
    /** Gives the changes up. */
    drop,
    /** Leaves without a question; whoever has gone on already stays where they are. */
    leave(goElsewhere = goBack) {
      drop();
      if (page.current.isOnTop) guard.leave(goElsewhere);
    },
    /** For ways that leave the changes but not the page: goes on, or asks first. */
    ask: guard.ask,
    /** For `UnsavedDialog`. */
    question: {
      visible: guard.isAsking,
      isSaving,
      onStay: guard.stay,
      onLeave() {
        drop();
        guard.leave(goBack);
      },
    },
  };
}
