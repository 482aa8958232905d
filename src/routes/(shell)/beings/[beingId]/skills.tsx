export { BeingSkillsPage as default } from "@/features/beings/skills/BeingSkillsPage";
