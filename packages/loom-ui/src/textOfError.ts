/** Skins can throw anything, also what can't be made a text. */
export function textOfError(error: unknown): string {
  try {
    return String(error);
  } catch {
    return "Error";
  }
}
