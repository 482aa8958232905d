export { SystemSkinRoute as default } from "@/features/skins/SystemSkinRoute";
