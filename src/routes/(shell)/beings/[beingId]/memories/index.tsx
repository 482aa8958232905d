export { MemoryListPage as default } from "@/features/memory/memories/MemoryListPage";
