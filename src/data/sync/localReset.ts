import { companionDatabase } from "@/data/database";
import { resetLocalAttachmentStore } from "@/data/media/attachments";
import {
  beingStickerCache,
  phoneStickerCache,
  resetBeingAvatarStore,
  resetBeingChatBackgroundStore,
  resetUserAvatarStore,
} from "@/data/media/imageCaches";
import { resetLocalChatsProjectionRuntime } from "@/data/projections/chats";
import { resetLocalModelCatalogRuntime } from "@/data/projections/modelCatalog";
import { systemClock } from "@/platform/clock";
import { companionSyncDiagnostics } from "./diagnostics";
import { useCompanionSyncProgressStore } from "./progress";
import { enqueueCompanionSync } from "./queue";

type ResetJob = () => void | Promise<void>;
const featureResets = new Map<string, ResetJob>();

/** Lets a feature delete what it stores of the account outside the data layer, whenever all local data is deleted. */
export function onLocalDataReset(name: string, job: ResetJob): void {
  featureResets.set(name, job);
}

/** Removes everything that belongs to the account from this device. */
export function resetCompanionLocalDatabase(): Promise<void> {
  return enqueueCompanionSync("local_reset", async () => {
    useCompanionSyncProgressStore.setState({ visible: false });
    companionSyncDiagnostics.info("reset local database start");
    const startedAt = systemClock.now();
    const jobs: ResetJob[] = [
      resetLocalChatsProjectionRuntime,
      resetLocalModelCatalogRuntime,
      ...featureResets.values(),
      resetLocalAttachmentStore,
      resetBeingAvatarStore,
      resetUserAvatarStore,
      () => phoneStickerCache.reset(),
      () => beingStickerCache.reset(),
      resetBeingChatBackgroundStore,
      // After all that can fail: while the old profile is stored, a reset that was cut short is done again at the next
      // sign-in.
      () => companionDatabase.write((writer) => writer.reset()),
      // If this fails, deleted rows stay in the files, but the app doesn't show them to the next user.
      () => companionDatabase.compact().catch(() => undefined),
    ];
    const failures: unknown[] = [];
    for (const job of jobs) {
      try {
        await job();
      } catch (error) {
        // The other jobs still run: the next user would get whatever they didn't delete.
        failures.push(error);
      }
    }
    const durationMs = systemClock.now() - startedAt;
    if (failures.length > 0) {
      companionSyncDiagnostics.error("reset local database", failures[0], { durationMs });
      throw failures[0];
    }
    companionSyncDiagnostics.info("reset local database done", { durationMs });
  });
}
