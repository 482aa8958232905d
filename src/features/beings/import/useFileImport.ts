import type { Href } from "expo-router";
import { useState } from "react";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage, companionServerReasonMessage, hadNoAnswer } from "@/core/rpc/failureTexts";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { files } from "@/platform/files";
import { useJob } from "@/ui/page";
import type { Job } from "@/ui/page/job";
import {
  fileUploadMaxBytes,
  pickFile,
  UPLOAD_FILE_TOO_LARGE_CODE,
  UPLOAD_FILE_TYPE_UNSUPPORTED_CODE,
} from "@/ui/pickers";
import { ImportAbandoned } from "./askForImport";
import type { ChatImportFile } from "./importStores";

type FileImport = {
  /** Reads one file at a time, also without the page. */
  reading: Job;
  /** Reads the current limit in megabytes from the server's settings. */
  readLimit: () => number;
  accepts: (name: string, mimeType: string) => boolean;
  typeUnsupported: string;
  parseFailed: string;
  /**
   * Called before the system's picker opens and after everything is done, to survive a restart of the app in between.
   */
  around?: { before: () => Promise<unknown>; after: () => Promise<unknown> };
  /** Reads the file and returns the address of the page that shows its content. */
  read: (file: ChatImportFile) => Promise<Href>;
};

/** Lets the user choose one file and reads it whole, as bytes: text in between would take the memory twice. */
export function useFileImport(options: FileImport) {
  const { reading, readLimit, accepts, typeUnsupported, parseFailed, around, read } = options;
  const job = useJob(reading);
  const [isPicking, run] = useOneAtATime();
  const [pickFailure, setPickFailure] = useState("");

  function explain(failure: unknown, limit: number): string {
    if (failure instanceof ImportAbandoned) return "";
    const code = failure instanceof Error ? failure.message : "";
    if (code === UPLOAD_FILE_TOO_LARGE_CODE) return t("import.fileTooLarge", { size: limit });
    if (code === UPLOAD_FILE_TYPE_UNSUPPORTED_CODE) return t(typeUnsupported);
    if (code.startsWith("persona.")) return companionServerReasonMessage(code, "import.persona.parseFailed");
    return companionRPCErrorMessage(failure, hadNoAnswer(failure) ? "errors.local.serverUnavailable" : parseFailed);
  }

  async function pick(limit: number): Promise<ChatImportFile | undefined> {
    const file = await pickFile(fileUploadMaxBytes(limit), accepts);
    if (!file) return undefined;
    const content = (await files.readBytes(file.uri)) as Uint8Array<ArrayBuffer>;
    if (content.length > fileUploadMaxBytes(limit)) throw new Error(UPLOAD_FILE_TOO_LARGE_CODE);
    return { name: file.name, size: file.size, content };
  }

  async function chooseFile(): Promise<void> {
    setPickFailure("");
    job.dismiss();
    const limit = readLimit();
    try {
      // What is stored here is only needed if Android ends the app behind the picker, so a failure doesn't matter.
      await around?.before().catch(() => undefined);
      const file = await pick(limit);
      if (!file) return;
      await job.start({
        run: () => read(file),
        explain: (failure) => explain(failure, limit),
        done: () => t("import.fileRead", { file: file.name }),
      });
    } catch (failure) {
      setPickFailure(explain(failure, limit));
    } finally {
      await around?.after().catch(() => undefined);
    }
  }

  return {
    isBusy: isPicking || job.isRunning,
    isReading: job.isRunning,
    since: job.since,
    error: pickFailure || job.failure,
    chooseFile: () => run(chooseFile),
  };
}
