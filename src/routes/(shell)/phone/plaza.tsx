export { PlazaPage as default } from "@/features/people/plaza/PlazaPage";
