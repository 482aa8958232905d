export { ComposeFeedbackPage as default } from "@/features/inbox/ComposeFeedbackPage";
