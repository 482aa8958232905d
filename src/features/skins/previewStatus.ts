/** The picture of one page, as this device has it. */
export type GalleryPageImage = { uri: string; fingerprint: string; failed: boolean };

type PreviewSituation = {
  isPreset: boolean;
  /** The skin can be drawn by this version of the app. */
  isUsable: boolean;
  isBuiltin: boolean;
  /** Why the pictures could not be planned. */
  planError?: string;
  /** Fingerprint of the picture that the page should have. */
  planned?: string;
  image?: GalleryPageImage;
};

/** Text key of the status line below the pictures. Undefined when there is nothing to say. */
export function previewStatus(situation: PreviewSituation): string | undefined {
  const { isPreset, isUsable, isBuiltin, planError, planned, image } = situation;
  const hasPicture = Boolean(image?.uri);
  if (isPreset) return undefined;
  if (!isUsable) return hasPicture ? "skinStudio.previousPreview" : "skinStudio.adaptToPreview";
  if (planError?.includes("UI_INVALID_DRAFT")) return "skinStudio.noValidPreview";
  if (planError || image?.failed) return "skinStudio.previewFailed";
  if (planned && image?.fingerprint === planned) return undefined;
  if (isBuiltin && !hasPicture) return undefined;
  return hasPicture ? "skinStudio.previewUpdating" : "skinStudio.previewLoading";
}
