export { SystemSkinRoute as default } from "@/features/skins/pages/SystemSkinRoute";
