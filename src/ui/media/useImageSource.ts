import { useMemo } from "react";
import { useDisplayUri } from "./displayUri";

type Headers = Record<string, string>;

/** The same object for the same picture: a browser loads one with headers again for each new object. */
export function useImageSource(uri: string, headers?: Headers): { uri: string; headers?: Headers } {
  const address = useDisplayUri(uri);
  const key = headers && JSON.stringify(headers);
  return useMemo(() => ({ uri: address, headers: key ? (JSON.parse(key) as Headers) : undefined }), [address, key]);
}
