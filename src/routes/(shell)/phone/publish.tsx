export { PublishSocialPage as default } from "@/features/plaza/PublishSocialPage";
