import { useState } from "react";
import { useLeaveGuard } from "@/core/navigation/useLeaveGuard";

/** A whole number as people type it: digits and nothing else. */
export const isWholeNumber = (text: string, from: number, to: number) =>
  /^\d+$/.test(text) && Number(text) >= from && Number(text) <= to;

interface Edit<Source, Fields> {
  source: Source;
  draft: Fields;
  /** What has reached the server, until the server's own copy comes. */
  saved?: Fields;
}

/**
 * A form over something that the server holds. Untouched, it follows the server; once the user has changed it, it and
 * the `source` that it was made from stay as they are until it is saved or given up. `isOpen` while a part of it is edited
 * apart, in a sheet.
 */
export function useForm<Source, Fields extends object>(
  source: Source | undefined,
  fieldsOf: (source: Source) => Fields,
  { isBusy = false, isOpen = false } = {},
) {
  const [edit, setEdit] = useState<Edit<Source, Fields>>();
  const untouched = edit && (edit.saved ?? fieldsOf(edit.source));
  const isDirty = edit !== undefined && JSON.stringify(edit.draft) !== JSON.stringify(untouched);
  const holds = edit !== undefined && (isDirty || (edit.saved !== undefined && edit.source === source));
  const base = holds ? edit.source : source;
  const draft = holds ? edit.draft : base && fieldsOf(base);

  const guard = useLeaveGuard(isDirty || isBusy || isOpen, isBusy);
  return {
    /** What the draft was made from. */
    source: base,
    draft,
    isDirty,
    change(fields: Partial<Fields>) {
      if (base && draft)
        setEdit({ source: base, draft: { ...draft, ...fields }, saved: holds ? edit.saved : undefined });
    },
    /** The draft is on the server, which will publish it by itself. */
    keepSaved: () => base && draft && setEdit({ source: base, draft, saved: draft }),
    drop: () => setEdit(undefined),
    guard,
  };
}
