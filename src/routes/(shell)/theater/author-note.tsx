export { AuthorsNotePage as default } from "@/features/theater/notes/AuthorsNotePage";
