const MIB = 1_048_576;

export function formatSize(bytes: number): string {
  return bytes >= MIB ? `${(bytes / MIB).toFixed(2)} MiB` : `${(bytes / 1_024).toFixed(1)} KiB`;
}

/** Rounded up: nobody should load more than they agreed to. */
export const formatDownloadSize = (bytes: number) => (Math.ceil(bytes / 10_000) / 100).toFixed(2);
