import { useState } from "react";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage, companionServerReasonMessage, hadNoAnswer } from "@/core/rpc/failureTexts";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { files } from "@/platform/files";
import {
  fileUploadMaxBytes,
  pickFile,
  UPLOAD_FILE_TOO_LARGE_CODE,
  UPLOAD_FILE_TYPE_UNSUPPORTED_CODE,
} from "@/ui/pickers";
import { ImportAbandoned } from "./askForImport";
import type { ChatImportFile } from "./importStores";

type FileImport = {
  /** The limit in megabytes as the server has it now. */
  readLimit: () => number;
  accepts: (name: string, mimeType: string) => boolean;
  typeUnsupported: string;
  parseFailed: string;
  /** Runs from before the system's picker opens until all is over. */
  around?: { before: () => Promise<unknown>; after: () => Promise<unknown> };
  onFile: (file: ChatImportFile) => Promise<void>;
};

/** Lets the user choose one file and reads it whole, as bytes: text in between would take the memory twice. */
export function useFileImport({ readLimit, accepts, typeUnsupported, parseFailed, around, onFile }: FileImport) {
  const [isBusy, run] = useOneAtATime();
  const [error, setError] = useState("");
  const isMounted = useIsMounted();

  function explain(failure: unknown, limit: number): string {
    const code = failure instanceof Error ? failure.message : "";
    if (code === UPLOAD_FILE_TOO_LARGE_CODE) return t("import.fileTooLarge", { size: limit });
    if (code === UPLOAD_FILE_TYPE_UNSUPPORTED_CODE) return t(typeUnsupported);
    if (code.startsWith("persona.")) return companionServerReasonMessage(code, "import.persona.parseFailed");
    return companionRPCErrorMessage(failure, hadNoAnswer(failure) ? "errors.local.serverUnavailable" : parseFailed);
  }

  async function chooseFile(): Promise<void> {
    setError("");
    const limit = readLimit();
    try {
      // Only a restart behind the picker would miss what is kept here.
      await around?.before().catch(() => undefined);
      const file = await pickFile(fileUploadMaxBytes(limit), accepts);
      if (!file) return;
      const content = (await files.readBytes(file.uri)) as Uint8Array<ArrayBuffer>;
      if (content.length > fileUploadMaxBytes(limit)) throw new Error(UPLOAD_FILE_TOO_LARGE_CODE);
      await onFile({ name: file.name, size: file.size, content });
    } catch (failure) {
      if (!(failure instanceof ImportAbandoned) && isMounted()) setError(explain(failure, limit));
    } finally {
      await around?.after().catch(() => undefined);
    }
  }

  return { isBusy, error, chooseFile: () => run(chooseFile) };
}
