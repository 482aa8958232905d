export { MemoryBrowserPage as default } from "@/features/memory/memories/MemoryBrowserPage";
