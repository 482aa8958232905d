// Before anything that encodes bytes: it replaces the slow encoder that the wire library would pick.
import "../rpc/toBase64";
import { installFileLogs } from "@/features/diagnostics/fileLogs";
import { installPreviewErrorReporting } from "@/features/diagnostics/previewErrorReporting";
import { installSessionLogs } from "@/features/diagnostics/sessionLogs";
import { presentationContractVersion } from "@/presentation/contractVersion";
import { setRejectionReporter } from "../rpc/moderation";
import { reportPreflightRejection } from "../rpc/moderationAudit";
import { setPresentationVersion } from "../settings/clientIdentity";

// Runs before the first screen's module loads, so that the log holds everything from the start.
const capture = installSessionLogs();
try {
  installFileLogs(capture);
} catch {
  // The app runs without day files.
}
installPreviewErrorReporting();
setRejectionReporter(reportPreflightRejection);
setPresentationVersion(presentationContractVersion);
