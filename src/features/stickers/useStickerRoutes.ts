import { useLocalSearchParams, useRouter, type Href } from "expo-router";
import { useGoBack } from "@/ui/kit";

type StickerParams = { being_id?: string; social_id?: string };

/** Where the sticker pages lead: they stand under a being, a phone conversation and a conversation with a person. */
export function useStickerRoutes(beingId: string) {
  const router = useRouter();
  const { being_id, social_id } = useLocalSearchParams<StickerParams>();
  const home = (): Href => {
    if (beingId) return { pathname: "/beings/[beingId]", params: { beingId } };
    if (social_id) return { pathname: "/phone/social-chat", params: { id: social_id } };
    return { pathname: "/phone/chat", params: { being_id } };
  };
  const stickers = (): Href => {
    if (beingId) return { pathname: "/beings/[beingId]/stickers", params: { beingId } };
    if (social_id) return { pathname: "/phone/social-chat/stickers", params: { social_id } };
    return { pathname: "/phone/chat/stickers", params: { being_id } };
  };
  return {
    stickers: stickers(),
    goBack: useGoBack(home()),
    create(mode: "single" | "batch") {
      if (beingId) return router.navigate({ pathname: "/beings/[beingId]/sticker-create", params: { beingId, mode } });
      if (social_id)
        return router.navigate({ pathname: "/phone/social-chat/sticker-create", params: { social_id, mode } });
      router.navigate({ pathname: "/phone/chat/sticker-create", params: { being_id, mode } });
    },
    copy: () => router.navigate({ pathname: "/beings/[beingId]/sticker-copy", params: { beingId } }),
  };
}
