export { LoomChangeReadingPage as default } from "@/features/memory/loom/LoomChangeReadingPage";
