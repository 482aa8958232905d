import { useEffect, useState } from "react";
import { Image } from "react-native";
import type { Size } from "./placement";

type Measured = { uri: string; attempt: number; size?: Size };

/** The size of an image as it is shown: what a picker says may leave out that the photo was turned. */
export function useImageSize(uri: string, attempt = 0): { size?: Size; failed: boolean } {
  const [measured, setMeasured] = useState<Measured>();
  useEffect(() => {
    if (!uri) return;
    let wanted = true;
    const settle = (size?: Size) => {
      if (wanted) setMeasured({ uri, attempt, size });
    };
    Image.getSize(
      uri,
      (width, height) => settle({ width, height }),
      () => settle(),
    );
    return () => {
      wanted = false;
    };
  }, [uri, attempt]);
  const current = measured?.uri === uri && measured.attempt === attempt ? measured : undefined;
  return { size: current?.size, failed: current !== undefined && !current.size };
}
