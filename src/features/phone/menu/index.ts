export { PhoneChatMenu, PhoneMenuTrigger } from "./PhoneChatMenu";
