export { PublishSocialPage as default } from "@/features/people/plaza/PublishSocialPage";
