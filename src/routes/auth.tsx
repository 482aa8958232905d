export { AuthRoutePage as default } from "@/features/account/AuthRoutePage";
