export { exportChatAsZip } from "./exportChat";
