export { UIStudioPreviewPage as default } from "@/features/skins/studio/UIStudioPreviewPage";
