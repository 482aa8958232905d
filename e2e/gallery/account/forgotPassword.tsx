export { ForgotPasswordPage as default } from "@/features/account/ForgotPasswordPage";
