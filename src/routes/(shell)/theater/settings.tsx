export { WorldbookSettingsPage as default } from "@/features/stories/notes/WorldbookPage";
