import { useMemo } from "react";
import { useDisplayUri } from "./displayUri";

type Headers = Record<string, string>;

/** Returns the same object for the same picture: for a new object, browsers load a picture with headers again. */
export function useImageSource(uri: string, headers?: Headers): { uri: string; headers?: Headers } {
  const address = useDisplayUri(uri);
  const key = headers && JSON.stringify(headers);
  return useMemo(() => ({ uri: address, headers: key ? (JSON.parse(key) as Headers) : undefined }), [address, key]);
}
