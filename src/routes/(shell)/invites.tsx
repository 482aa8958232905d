export { InvitesPage as default } from "@/features/wallet/InvitesPage";
