export { ChatHome, type ChatHomeProps } from "./ChatHome";
