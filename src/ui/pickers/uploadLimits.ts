/**
 * Holds the limits, error codes and file type checks that decide what may be uploaded. The type
 * checks come from one factory, `acceptsTypes`, which closes over a list of extensions and one of
 * MIME types and returns the test for a single file.
 */
export const DEFAULT_CHAT_IMAGE_COUNT = 3;
export const DEFAULT_FILE_UPLOAD_MAX_MB = 5;
export const MAX_IMAGE_UPLOAD_FILE_BYTES = 512 * 1024 * 1024;

// Messages of the errors that pickers fail with; screens turn them into texts.
export const UPLOAD_IMAGE_COUNT_EXCEEDED_CODE = "upload_image_count_exceeded";
export const UPLOAD_FILE_TOO_LARGE_CODE = "upload_file_too_large";
export const UPLOAD_FILE_TYPE_UNSUPPORTED_CODE = "upload_file_type_unsupported";
export const UPLOAD_IMAGE_UNREADABLE_CODE = "upload_image_unreadable";
export const CAMERA_PERMISSION_DENIED_CODE = "camera_permission_denied";

/**
 * Counts in binary units: the default of 5 gives 5,242,880 bytes.
 */
export const fileUploadMaxBytes = (megabytes: number) => megabytes * 1024 * 1024;

export const isImageType = (mimeType: string) => mimeType.toLowerCase().startsWith("image/");

/** A file passes by its extension or by its MIME type: pickers often know only one of them. */
function acceptsTypes(extensions: string[], mimeTypes: string[]) {
  // The part from the last dot on counts as the extension, so " Notes.v2.PDF " is tested as
  // ".pdf"; a name without a dot yields "", which no list holds. Parameters of the MIME type are
  // cut off: "text/html; charset=utf-8" is tested as "text/html". List entries must therefore be
  // lower case, and extensions need their dot.
  return (name: string, mimeType: string): boolean =>
    extensions.includes(/\.[^.]+$/.exec(name.trim().toLowerCase())?.[0] ?? "") ||
    mimeTypes.includes(mimeType.split(";")[0]!.trim().toLowerCase());
}

const OFFICE = "application/vnd.openxmlformats-officedocument";

export const isSupportedUploadFileType = acceptsTypes(
  [".txt", ".md", ".markdown", ".pdf", ".docx", ".pptx", ".xlsx", ".xls", ".csv", ".json", ".html", ".htm"],
  [
    "text/plain",
    "text/markdown",
    "application/pdf",
    `${OFFICE}.wordprocessingml.document`,
    `${OFFICE}.presentationml.presentation`,
    `${OFFICE}.spreadsheetml.sheet`,
    "application/vnd.ms-excel",
    "application/excel",
    "text/csv",
    "application/csv",
    "application/json",
    "text/json",
    "text/html",
    "application/xhtml+xml",
  ],
);

export const isChatHistoryExportFileType = acceptsTypes(
  [".json", ".jsonl", ".ndjson", ".zip"],
  [
    "application/json",
    "text/json",
    "application/zip",
    "application/x-ndjson",
    "application/jsonl",
    "application/x-zip",
    "application/x-zip-compressed",
  ],
);

/**
 * With no MIME types listed, only the extension can match.
 */
const isPersonaDocument = acceptsTypes(
  [".txt", ".md", ".markdown", ".csv", ".htm", ".html", ".json", ".docx", ".pdf"],
  [],
);
/** The name alone decides. */
export const isPersonaDocumentFileType = (name: string) => isPersonaDocument(name, "");
