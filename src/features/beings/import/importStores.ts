import { create } from "zustand";
import type {
  ChatImportConversation,
  ChatImportPreview,
  ChatImportSourceRole,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import { useAppStore } from "@/session/store";
import { createJob } from "@/ui/page/job";

/** The export as it was previewed: the server gets the same bytes again with the user's choice. */
export interface ChatImportFile {
  name: string;
  size: number;
  content: Uint8Array<ArrayBuffer>;
}

interface ChatImportResult {
  beingId: string;
  beingName: string;
  /** "" while the device doesn't have the chat yet. */
  firstChatId: string;
  chatCount: number;
  messageCount: number;
  /** From the account on the earlier website. */
  website: boolean;
}

interface Preview {
  file: ChatImportFile;
  provider: string;
  conversations: ChatImportConversation[];
  /** There when the user must say which speaker they are. */
  previewToken?: string;
  sourceRoles?: ChatImportSourceRole[];
}

const nothing = {
  file: undefined as ChatImportFile | undefined,
  provider: "",
  conversations: [] as ChatImportConversation[],
  previewToken: "",
  sourceRoles: [] as ChatImportSourceRole[],
  /** The website's chats, while some of them are being imported: whoever leaves and comes back finds their choices. */
  website: undefined as ChatImportPreview | undefined,
  result: undefined as ChatImportResult | undefined,
  /** The file held no chats: it is read as one about a character. */
  isFallback: false,
};

/** What an import of chats hands from page to page. Memory only. */
export const useChatImportStore = create<
  typeof nothing & {
    setPreview(preview: Preview): void;
    setResult(result: ChatImportResult): void;
    reset(): void;
  }
>()((set) => ({
  ...nothing,
  setPreview: (preview) => set({ ...nothing, ...preview }),
  // What has been imported isn't offered again.
  setResult: (result) => set({ ...nothing, result }),
  reset: () => set(nothing),
}));

/** What goes on without its page. */
export const chatReading = createJob();
export const personaReading = createJob();
export const chatImport = createJob();

/** What the server read out of a document, for the user to change. */
export interface PersonaDraft {
  fileName: string;
  name: string;
  description: string;
  instruction: string;
  sourceChars: number;
  /** The document was longer than the server reads. */
  truncated: boolean;
  /** The file was meant to hold chats. */
  fromChat?: boolean;
}

export const usePersonaImportStore = create<{
  draft: PersonaDraft | undefined;
  setDraft(draft: PersonaDraft): void;
  reset(): void;
}>()((set) => ({
  draft: undefined,
  setDraft: (draft) => set({ draft }),
  reset: () => set({ draft: undefined }),
}));

// One user's private chats must never open for the next.
useAppStore.subscribe(({ userId }, before) => {
  if (userId === before.userId) return;
  useChatImportStore.getState().reset();
  usePersonaImportStore.getState().reset();
});
