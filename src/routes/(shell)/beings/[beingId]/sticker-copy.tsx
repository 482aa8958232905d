export { BeingStickerCopyPage as default } from "@/features/stickers/BeingStickerCopyPage";
