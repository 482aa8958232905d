export { BeingStickerCopyPage as default } from "@/conversation/stickers";
