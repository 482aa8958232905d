export { BeingStickerCopyPage } from "./BeingStickerCopyPage";
export { PhoneStickerCreationPage } from "./PhoneStickerCreationPage";
export { PhoneStickerImage } from "./PhoneStickerImage";
export { PhoneStickerManagementPage } from "./PhoneStickerManagementPage";
export { PhoneStickerPanel, phoneStickerPanelHeight } from "./PhoneStickerPanel";
export { PhoneStickerProvider, usePhoneStickerContext } from "./PhoneStickerProvider";
