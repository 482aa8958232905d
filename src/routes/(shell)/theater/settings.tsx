export { WorldbookSettingsPage as default } from "@/features/theater/notes/WorldbookPage";
