export { NewBeingPage as default } from "@/features/beings/NewBeingPage";
