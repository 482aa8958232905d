export { AccountDeletionPage as default } from "@/settings/AccountDeletionPage";
