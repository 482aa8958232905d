import { createContext, useContext, useEffect, useId, useLayoutEffect, useState } from "react";
import { Image, type ImageProps } from "react-native";

/** Tracks the pictures of a page. The page can only be exported when all of them have been drawn. */
interface PictureLoads {
  begin: (id: string) => void;
  end: (id: string) => void;
  fail: () => void;
}

const PictureLoadsContext = createContext<PictureLoads>({ begin() {}, end() {}, fail() {} });
export const PictureLoadsProvider = PictureLoadsContext.Provider;

type Outcome = { onLoaded: () => void; onFailed: () => void };

export function usePictureLoads({ onLoaded, onFailed }: Outcome): PictureLoads {
  const [pending] = useState(() => new Set<string>());
  // By now all pictures have called `begin`, in layout effects.
  useEffect(() => {
    if (pending.size === 0) onLoaded();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- once, for a page without pictures
  }, []);
  return {
    begin: (id) => void pending.add(id),
    end: (id) => void (pending.delete(id) && pending.size === 0 && onLoaded()),
    fail: onFailed,
  };
}

/** For pictures that another component draws. */
export function usePictureLoad(isExpected = true) {
  const id = useId();
  const loads = useContext(PictureLoadsContext);
  useLayoutEffect(() => {
    if (isExpected) loads.begin(id);
    // eslint-disable-next-line react-hooks/exhaustive-deps -- a page's pictures never change
  }, []);
  return { onLoad: () => loads.end(id), onError: loads.fail };
}

export const PagePicture = (props: ImageProps) => <Image fadeDuration={0} {...props} {...usePictureLoad()} />;
