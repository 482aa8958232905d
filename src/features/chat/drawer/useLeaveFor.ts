import { useRouter, type Href } from "expo-router";

/** Returns a function that makes press handlers: each closes the drawer and opens a page. */
export function useLeaveFor(onClose: () => void) {
  const router = useRouter();
  return (page: Href) => () => {
    onClose();
    router.navigate(page);
  };
}
