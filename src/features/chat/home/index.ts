export { ChatHome } from "./ChatHome";
