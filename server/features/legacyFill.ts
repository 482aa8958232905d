import { Code } from "@connectrpc/connect";
import { refusal, type Feature } from "../feature";

const EARLIER_MESSAGES = ["还记得我们第一次聊天吗？", "当然，那天你说窗外在下雨。", "那把伞我一直留着。"];

/** Chats of the earlier website come without their messages, which are brought over when the chat is first opened. */
export const legacyFill: Feature = {
  calls: {
    fillLegacyChat({ chatId }, { server, account }) {
      const chat = account.ledger.find("chats", chatId);
      if (!chat) throw refusal("chat.notFound", Code.NotFound);
      if (chat.legacy_import_state !== "pending" && chat.legacy_import_state !== "failed") return {};
      account.change((write) => {
        write.put("chats", { ...chat, legacy_import_state: "completed" });
        EARLIER_MESSAGES.forEach((text, place) =>
          write.put("messages", {
            id: server.newId(),
            being_id: chat.being_id,
            chat_id: chat.id,
            role: place % 2 === 0 ? "user" : "assistant",
            text,
            created_at: chat.created_at + place * 60_000,
          }),
        );
      });
      return {};
    },
  },
};
