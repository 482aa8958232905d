export { MinorModePage as default } from "@/features/settings/MinorModePage";
