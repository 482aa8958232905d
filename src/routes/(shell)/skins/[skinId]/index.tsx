export { SkinEditorPage as default } from "@/features/skins/editor/SkinEditorPage";
