export { AccountSecurityPage as default } from "@/settings/AccountSecurityPage";
