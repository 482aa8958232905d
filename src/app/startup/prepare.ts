// This import has to come before anything that encodes bytes: it replaces the slow encoder that the wire library would
// pick.
import "@/core/rpc/toBase64";
import { deleteChatExports } from "@/conversation/messages/export/exportChat";
import { installFileLogs } from "@/core/logs/fileLogs";
import { installPreviewErrorReporting } from "@/core/logs/previewErrorReporting";
import { installSessionLogs } from "@/core/logs/sessionLogs";
import { setRejectionReporter } from "@/core/rpc/moderation";
import { setPresentationVersion } from "@/core/settings/clientIdentity";
import { onLocalDataReset } from "@/data/sync/localReset";
import { deletePosters } from "@/features/memory/personality/posterFile";
import { reportPreflightRejection } from "@/session/server/moderationAudit";
import { skinCompiledStorage } from "@/skins/builds/skinBuilds";
import { presentationContractVersion } from "@/slots/contractVersion";

// Runs before the first screen's module loads, so that the log holds everything from the start.
const capture = installSessionLogs();
try {
  installFileLogs(capture);
} catch {
  // The app also works without writing its log to files.
}
installPreviewErrorReporting();
setRejectionReporter(reportPreflightRejection);
setPresentationVersion(presentationContractVersion);
// Registered here, because a reset can come before the modules that store this data have loaded.
onLocalDataReset("chat exports", () => deleteChatExports());
onLocalDataReset("posters", () => deletePosters());
onLocalDataReset("skin builds", () => skinCompiledStorage.reset());
