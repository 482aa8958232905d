export { ForgotPasswordRoute as default } from "@/account/ForgotPasswordPage";
