import type { UIAsset, UIAssetEntry } from "@ostrel/loom-ui";
import { acquireSkinMedia } from "@/data/media/skinMedia";
import { files } from "@/platform/files";
import { accessToken, session } from "@/session/state";

const cancelled = () => new Error("UI_CANCELLED");

/** Fetches an image of a skin onto the device. */
export async function resolveSkinAsset(asset: UIAssetEntry, signal?: AbortSignal): Promise<UIAsset> {
  if (signal?.aborted) throw cancelled();
  const { contentRef: mediaRef, sha256: contentSha256, width, height } = asset;
  const media = { mediaRef, contentSha256, width, height };
  const lease = acquireSkinMedia({ accountId: session().userId ?? "", accessToken: accessToken(), media });
  signal?.addEventListener("abort", lease.release);
  try {
    const { uri } = await lease.promise;
    if (signal?.aborted) throw cancelled();
    return { uri: await files.displayUri(uri), width, height };
  } finally {
    signal?.removeEventListener("abort", lease.release);
    lease.release();
  }
}
