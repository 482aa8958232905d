/** Skins can throw anything, even a value that can't be turned into a text. */
export function textOfError(error: unknown): string {
  try {
    return String(error);
  } catch {
    return "Error";
  }
}
