export { AppStack as default } from "@/core/navigation/AppStack";
