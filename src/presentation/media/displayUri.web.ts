import { useEffect, useState } from "react";
import { files } from "@/platform/files";

// The browser shows a stored file only under an address made for it. One per file serves every place that draws it.
const addresses = new Map<string, Promise<string>>();

export function useDisplayUri(uri: string): string {
  const [shown, setShown] = useState({ uri: "", address: "" });
  useEffect(() => {
    let current = true;
    const address = addresses.get(uri) ?? files.displayUri(uri);
    addresses.set(uri, address);
    address.then((found) => current && setShown({ uri, address: found })).catch(() => addresses.delete(uri));
    return () => {
      current = false;
    };
  }, [uri]);
  return shown.uri === uri ? shown.address : "";
}
