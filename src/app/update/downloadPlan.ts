import { withDeadline } from "@/core/shared/deadline";
import { isRecord, textOf } from "@/core/shared/json";
import { env } from "@/platform/env";

const DEADLINE_MS = 20_000;
const WORKERS = 6;
const LARGEST_ASSET = 268_435_456;
const DIGEST = /^[\w-]{43}$/;

export interface DownloadPlan {
  identity: string;
  bytes: number;
}

/** How much an update will download. Asks only for the sizes of its files, and fails if a size can't be trusted. */
export async function getDownloadPlan(manifest: unknown): Promise<DownloadPlan> {
  const { id, launchAsset, assets } = isRecord(manifest) ? manifest : {};
  const identity = textOf(id);
  if (!identity || !launchAsset || !Array.isArray(assets)) throw new Error("Invalid OTA manifest");
  const addresses = new Map([launchAsset, ...assets].map(readAsset));

  const waiting = [...addresses.values()];
  let bytes = 0;
  await withDeadline(DEADLINE_MS, (signal) => {
    const work = async () => {
      for (let address = waiting.shift(); address; address = waiting.shift()) {
        const size = await sizeOf(address, signal);
        bytes += size;
      }
    };
    return Promise.all(Array.from({ length: Math.min(WORKERS, waiting.length) }, work));
  });
  return { identity, bytes };
}

/** The manifest says where code comes from, so only the update service's own hosts are allowed. */
function readAsset(asset: unknown): [hash: string, address: string] {
  const { hash, url } = isRecord(asset) ? asset : {};
  const address = textOf(url);
  const host = env.updateAssetHosts.find((name) => address.startsWith(`https://${name}/`));
  const rest = host && address.slice(`https://${host}/`.length);
  if (!DIGEST.test(textOf(hash)) || !rest || !/^[\w-]{43}\?project=[0-9a-f-]+$/.test(rest)) {
    throw new Error("Invalid OTA resource");
  }
  return [textOf(hash), address];
}

async function sizeOf(address: string, signal: AbortSignal): Promise<number> {
  // A compressed answer would have another length, and a redirect could lead to another file.
  const headers = { "Accept-Encoding": "identity" };
  const answer = await fetch(address, { method: "HEAD", redirect: "error", headers, signal });
  const length = answer.headers.get("Content-Length") ?? "";
  if (answer.status !== 200 || answer.url !== address || !/^[1-9]\d*$/.test(length) || Number(length) > LARGEST_ASSET) {
    throw new Error("OTA resource size unavailable");
  }
  return Number(length);
}
