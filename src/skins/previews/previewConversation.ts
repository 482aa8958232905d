/** A real conversation in place of the sample messages. */
export type PreviewConversation = {
  name: string;
  userName: string;
  userAvatarURI: string;
  timeZone?: string;
  messages: {
    id: string;
    role: "user" | "assistant";
    text: string;
    created_at: number;
    modelName: string;
    attachments: {
      id: string;
      name: string;
      /** In bytes. */
      size: number;
      preview?: { uri: string; width: number; height: number };
    }[];
  }[];
};
