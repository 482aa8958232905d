export { PersonasPage as default } from "@/app/navigation/emptyPages";
