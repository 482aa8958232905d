export { PhoneStickerManagementPage as default } from "@/features/stickers/PhoneStickerManagementPage";
