export { RoleplayShelfPage as default } from "@/features/theater/shelf/ShelfPage";
