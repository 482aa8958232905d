export { BeingLayout as default } from "@/app/navigation/BeingLayout";
