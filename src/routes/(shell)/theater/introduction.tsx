export { RoleplayIntroductionPage as default } from "@/features/theater/card/IntroductionPage";
