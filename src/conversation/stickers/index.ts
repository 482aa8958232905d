export { PhoneStickerImage } from "./PhoneStickerImage";
export { PhoneStickerPanel, phoneStickerPanelHeight } from "./PhoneStickerPanel";
export { PhoneStickerProvider, usePhoneStickerContext } from "./PhoneStickerProvider";
