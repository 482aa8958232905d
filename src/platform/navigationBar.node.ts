export { setNavigationBarScheme } from "./navigationBar.web";
