export { BeingDetailLayout as default } from "@/app/navigation/BeingDetailLayout";
