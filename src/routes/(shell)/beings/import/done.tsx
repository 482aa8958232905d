export { RedirectToChat as default } from "@/core/navigation/RedirectToChat";
