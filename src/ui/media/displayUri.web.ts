import { files } from "@/platform/files";
import { useLoaded } from "./useLoaded";

// The browser shows a stored file only under an address made for it. One per file serves every place that draws it.
const addresses = new Map<string, Promise<string>>();
/** Addresses that have been made already, so that a picture that is drawn again doesn't flicker. */
const known = new Map<string, string>();

const canShow = (uri: string) => /^(blob|data|https?):/.test(uri);

export function useDisplayUri(uri: string): string {
  const address = useLoaded(canShow(uri) ? "" : uri, async () => {
    const coming = addresses.get(uri) ?? files.displayUri(uri);
    addresses.set(uri, coming);
    try {
      known.set(uri, await coming);
    } catch {
      addresses.delete(uri);
    }
    return known.get(uri) ?? "";
  });
  return canShow(uri) ? uri : (address ?? known.get(uri) ?? "");
}
