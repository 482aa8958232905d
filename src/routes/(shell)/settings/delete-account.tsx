export { AccountDeletionPage as default } from "@/features/settings/AccountDeletionPage";
