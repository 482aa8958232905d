export { MinorModePage as default } from "@/settings/MinorModePage";
