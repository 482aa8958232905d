export { MemoryEditPage as default } from "@/features/memory/memories/MemoryEditPage";
