/**
 * In minor mode only the minor-mode being exists for the user; otherwise neither it nor the product's assistant.
 * The lists, the place that the app resumes and the routes all ask here.
 */
export function isAllowedInMode(sourceType: string | null | undefined, minorModeEnabled: boolean): boolean {
  if (minorModeEnabled) return sourceType === "minor_mode";
  return sourceType !== "minor_mode" && sourceType !== "ostrel_assistant";
}
