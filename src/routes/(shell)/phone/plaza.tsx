export { PlazaPage as default } from "@/features/plaza/PlazaPage";
