import { buildCompanionRPCBaseURL } from "@/core/rpc/serverAddress";
import { useClientSettings } from "@/core/settings/clientSettings";
import { createSharedWork } from "@/core/shared/sharedWork";
import { sha256 } from "@/platform/crypto";
import { files } from "@/platform/files";

/** A published file that never changes: its name is the digest of its content. */
export type VersionAsset = { sha256: string; bytes: number; mimeType: string };

/** The address can be shown as an image. */
export type LocalAsset = { uri: string; text: () => Promise<string> };

type AssetStorage = {
  read(asset: VersionAsset): Promise<LocalAsset | undefined>;
  download(asset: VersionAsset, address: string, signal: AbortSignal): Promise<LocalAsset>;
};

const cancelled = () => new Error("ASSET_CANCELLED");
const DIGEST = /^[0-9a-f]{64}$/;

export class VersionAssets {
  private readonly ready = new Map<string, LocalAsset>();
  private readonly listeners = new Set<() => void>();
  private readonly downloads = createSharedWork(cancelled);
  /** Files that were damaged on the disk. Reading them again would fail again. */
  private readonly damaged = new Set<string>();

  constructor(
    private readonly storage: AssetStorage,
    private readonly baseURL: () => string,
  ) {}

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  getSnapshot = ({ sha256 }: VersionAsset): LocalAsset | undefined => this.ready.get(sha256);

  /** Called when a file turns out to be damaged. It is deleted from the disk, too, because its length may be right. */
  invalidate({ sha256 }: VersionAsset): void {
    this.damaged.add(sha256);
    if (this.ready.delete(sha256)) this.tell();
  }

  remember({ sha256 }: VersionAsset, local: LocalAsset): LocalAsset {
    const known = this.ready.get(sha256);
    if (known) return known;
    this.ready.set(sha256, local);
    this.tell();
    return local;
  }

  /** The file from memory, from the disk or from the server. */
  async ensure(asset: VersionAsset, signal?: AbortSignal): Promise<LocalAsset> {
    if (!DIGEST.test(asset.sha256)) throw new Error("ASSET_REFERENCE");
    if (signal?.aborted) throw cancelled();
    const known = this.ready.get(asset.sha256);
    if (known) return known;
    const stored = this.damaged.has(asset.sha256) ? undefined : await this.storage.read(asset);
    if (signal?.aborted) throw cancelled();
    if (stored) return this.remember(asset, stored);
    const address = `${this.baseURL().replace(/\/$/, "")}/${asset.sha256}`;
    const download = (ended: AbortSignal) => this.storage.download(asset, address, ended);
    const local = await this.downloads.join(asset.sha256, signal, download);
    this.damaged.delete(asset.sha256);
    return this.remember(asset, local);
  }

  private tell(): void {
    for (const listener of [...this.listeners]) listener();
  }
}

const folder = files.join(files.documents, "version-assets");
const localAsset = async (uri: string): Promise<LocalAsset> => ({
  uri: await files.displayUri(uri),
  text: () => files.readText(uri),
});
let partialFiles = 0;

const assetStorage: AssetStorage = {
  async read({ sha256, bytes }) {
    const uri = files.join(folder, sha256);
    return (await files.info(uri))?.size === bytes ? localAsset(uri) : undefined;
  },
  async download(asset, address, signal) {
    const uri = files.join(folder, asset.sha256);
    const partial = `${uri}.${++partialFiles}.part`;
    try {
      const answer = await files.download(address, partial, { signal }).catch(() => undefined);
      if (signal.aborted) throw cancelled();
      const content = answer?.status === 200 ? await files.readBytes(partial) : undefined;
      if (content?.length !== asset.bytes) throw new Error("ASSET_DOWNLOAD_FAILED");
      if ((await sha256(content)) !== asset.sha256) throw new Error("ASSET_HASH_MISMATCH");
      if (signal.aborted) throw cancelled();
      await files.move(partial, uri);
      return localAsset(uri);
    } finally {
      await files.delete(partial).catch(() => undefined);
    }
  },
};

export const versionAssets = new VersionAssets(
  assetStorage,
  () =>
    useClientSettings.getState().values.versionAssets.downloadBaseUrl || `${buildCompanionRPCBaseURL()}/version-assets`,
);
