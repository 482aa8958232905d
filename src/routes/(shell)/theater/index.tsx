export { RoleplayShelfPage as default } from "@/features/stories/shelf/ShelfPage";
