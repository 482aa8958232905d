export { UIStudioPage as default } from "@/features/skins/studio/UIStudioPage";
