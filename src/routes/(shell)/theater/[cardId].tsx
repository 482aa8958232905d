export { RoleplayChatPage as default } from "@/features/theater/card/ChatsPage";
