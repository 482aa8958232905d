export { RoleplayIntroductionPage as default } from "@/features/stories/card/IntroductionPage";
