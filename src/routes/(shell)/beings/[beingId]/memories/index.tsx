export { MemoryListPage as default } from "@/features/hippocampus/memories/MemoryListPage";
