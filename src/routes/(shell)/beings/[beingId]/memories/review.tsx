export { LoomChangeReadingPage as default } from "@/features/hippocampus/loom/LoomChangeReadingPage";
