export { AccountSecurityPage as default } from "@/features/settings/AccountSecurityPage";
