export { SkinListPage as default } from "@/features/skins/SkinListPage";
