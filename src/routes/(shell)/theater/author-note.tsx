export { AuthorsNotePage as default } from "@/features/stories/notes/AuthorsNotePage";
