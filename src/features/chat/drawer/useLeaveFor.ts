import { useRouter, type Href } from "expo-router";

/** Gives the press that closes the drawer and opens a page. */
export function useLeaveFor(onClose: () => void) {
  const router = useRouter();
  return (page: Href) => () => {
    onClose();
    router.navigate(page);
  };
}
