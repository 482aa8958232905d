export { PhoneStickerCreationPage as default } from "@/conversation/stickers";
