export { PersonalityPage as default } from "@/features/hippocampus/frame/HippocampusPage";
