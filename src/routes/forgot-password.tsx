export { ForgotPasswordRoute as default } from "@/features/account/ForgotPasswordPage";
