export { redirectSystemPath } from "@/core/startup/incomingLinks";
