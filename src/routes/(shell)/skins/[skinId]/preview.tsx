export { SkinPreviewPage as default } from "@/features/skins/SkinPreviewPage";
