import type { PackagedPicture } from "@/ui/growth/pictures";

/**
 * Decorations of the pages, at three times the size in which they are drawn. Only the grain has its real size, because
 * it repeats.
 */
export const paperwork = {
  airmail: require("../../../../assets/keepsake/airmail.png"),
  bookmark: require("../../../../assets/keepsake/bookmark.png"),
  cat: require("../../../../assets/keepsake/friend-cat.png"),
  bear: require("../../../../assets/keepsake/friend-bear.png"),
  corner: require("../../../../assets/keepsake/corner.png"),
  fleuron: require("../../../../assets/keepsake/fleuron.png"),
  grain: require("../../../../assets/keepsake/grain.png"),
  postage: require("../../../../assets/keepsake/postage.png"),
  pressed: require("../../../../assets/keepsake/pressed.png"),
  ring: require("../../../../assets/keepsake/ring.png"),
  rod: require("../../../../assets/keepsake/rod.png"),
  seal: require("../../../../assets/keepsake/seal.png"),
  tape: require("../../../../assets/keepsake/tape.png"),
} satisfies Record<string, PackagedPicture>;
