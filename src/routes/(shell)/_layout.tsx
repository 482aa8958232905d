export { AppShellLayout as default } from "@/app/navigation/AppShellLayout";
