import { files } from "@/platform/files";
import { useLoaded } from "./useLoaded";

// The browser shows a stored file only under an address made for it. One per file serves every place that draws it.
const addresses = new Map<string, Promise<string>>();

export function useDisplayUri(uri: string): string {
  const address = useLoaded(uri, () => {
    const known = addresses.get(uri) ?? files.displayUri(uri);
    addresses.set(uri, known);
    return known.catch(() => {
      addresses.delete(uri);
      return "";
    });
  });
  return address ?? "";
}
