export { redirectSystemPath } from "@/app/startup/incomingLinks";
