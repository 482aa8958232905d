export { RootErrorPage as ErrorBoundary } from "@/app/startup/RootErrorPage";
export { RootLayout as default } from "@/app/startup/RootLayout";
