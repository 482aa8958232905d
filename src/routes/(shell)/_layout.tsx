export { AppShellLayout as default } from "@/core/navigation/AppShellLayout";
