export { PrivateAPIPage as default } from "@/features/beings/models/PrivateAPIPage";
