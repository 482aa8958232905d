export { PhoneStickerCreationPage as default } from "@/features/stickers/PhoneStickerCreationPage";
