export { BeingStartPage as default } from "@/features/beings/start/BeingStartPage";
