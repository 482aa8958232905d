export { SystemBars } from "./systemBars.web";
