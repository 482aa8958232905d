export { AuthRoutePage as default } from "@/account/AuthRoutePage";
