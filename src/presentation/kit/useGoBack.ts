import { useRouter, type Href } from "expo-router";

/** Goes back one screen, or to `home` where a link opened the page first. */
export function useGoBack(home: Href): () => void {
  const router = useRouter();
  return () => (router.canGoBack() ? router.back() : router.replace(home));
}
