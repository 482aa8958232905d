export { canRenderPreview, loadViewShot } from "./capture";
export { chatDefinition } from "./chatDefinition";
export { presentationFonts } from "./fonts";
export { PresentationImage, PresentationImageObserver, type ImageLoadStatus } from "./PresentationImage";
export { runtimeOptions } from "./runtimeOptions";
export { styleProperties } from "./styleProperties";
