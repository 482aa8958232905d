export { SkinPreviewPage as default } from "@/features/skins/pages/SkinPreviewPage";
