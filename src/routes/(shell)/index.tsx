export { RedirectToChat as default } from "@/app/navigation/RedirectToChat";
