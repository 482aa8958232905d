export { AppStack as default } from "@/app/navigation/AppStack";
