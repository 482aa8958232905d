import { createWishes, type Wishes } from "@/core/rpc/wishes";
import { sessionStore } from "./state";

const open = new Map<string, Wishes>();

sessionStore.subscribe(({ userId }, before) => {
  if (userId !== before.userId) open.clear();
});

/** What a form wants of the server, by the form's name: it outlives the page, since its user may come back to try again. */
export function wishesOf(form: string): Wishes {
  const known = open.get(form) ?? createWishes();
  open.set(form, known);
  return known;
}
