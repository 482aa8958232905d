export { MemoryBrowserPage as default } from "@/features/hippocampus/memories/MemoryBrowserPage";
