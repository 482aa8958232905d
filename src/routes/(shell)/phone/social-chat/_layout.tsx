export { PhoneConversationLayout as default } from "@/app/navigation/PhoneConversationLayout";
