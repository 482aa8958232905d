export { PhoneConversationPage as default } from "@/features/phone/conversation/PhoneConversationPage";
