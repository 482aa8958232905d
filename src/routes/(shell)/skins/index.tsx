export { SkinListPage as default } from "@/features/skins/pages/SkinListPage";
