export { PersonalityPage as default } from "@/features/memory/frame/HippocampusPage";
