export { RoleplayChatPage as default } from "@/features/stories/card/ChatsPage";
