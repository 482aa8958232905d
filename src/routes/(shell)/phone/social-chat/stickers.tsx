export { PhoneStickerManagementPage as default } from "@/conversation/stickers";
