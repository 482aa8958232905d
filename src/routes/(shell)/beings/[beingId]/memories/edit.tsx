export { MemoryEditPage as default } from "@/features/hippocampus/memories/MemoryEditPage";
