import { useLocalSearchParams, useRouter, type Href } from "expo-router";
import { useGoBack } from "@/ui/kit";

type StickerParams = { being_id?: string; social_id?: string };

/**
 * The page to which the sticker pages belong. A conversation with a person has the person's id as `id` in its address,
 * the sticker pages have it as `social_id`.
 */
function placeOf(beingId: string, { being_id, social_id }: StickerParams) {
  if (beingId) return { path: "/beings/[beingId]", params: { beingId } };
  if (social_id) return { path: "/phone/social-chat", params: { social_id, id: social_id } };
  return { path: "/phone/chat", params: { being_id } };
}

/** The addresses of the sticker pages. */
export function useStickerRoutes(beingId: string) {
  const router = useRouter();
  const { path, params } = placeOf(beingId, useLocalSearchParams<StickerParams>());
  const address = (page: string, more = {}) => ({ pathname: path + page, params: { ...params, ...more } }) as Href;
  return {
    stickers: address("/stickers"),
    goBack: useGoBack(address("")),
    create: (mode: "single" | "batch") => router.navigate(address("/sticker-create", { mode })),
    copy: () => router.navigate(address("/sticker-copy")),
  };
}
