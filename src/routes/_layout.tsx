export { ErrorBoundary } from "expo-router";
export { RootLayout as default } from "@/app/startup/RootLayout";
