/**
 * What the server sends of an account, by collection. The device stores the records as they are, so their fields are
 * its columns; what a record leaves out counts as empty. Ids are 64-bit integers in text, times milliseconds since the
 * epoch.
 */
export interface Records {
  users: UserRecord;
  beings: BeingRecord;
  chats: ChatRecord;
  messages: MessageRecord;
  phone_mode_messages: PhoneMessageRecord;
  phone_stickers: { id: string; mime_type: string; created_at: number };
  being_stickers: { id: string; being_id: string; mime_type: string; created_at: number };
  ui_skins: {
    id: string;
    name: string;
    project_json: string;
    revision: string;
    valid: boolean;
    updated_at: number;
    requested_environments_json?: string;
  };
  ui_skin_selection: { id: string; skin_id: string; revision: string; project_json: string };
}

export type Collection = keyof Records;

export const collections: Collection[] = [
  "users",
  "beings",
  "chats",
  "messages",
  "phone_mode_messages",
  "phone_stickers",
  "being_stickers",
  "ui_skins",
  "ui_skin_selection",
];

export interface UserRecord {
  id: string;
  email?: string;
  phone?: string;
  time_zone?: string;
  preferred_name?: string;
  preference_text?: string;
  allow_historical_message_editing?: boolean;
  proactive_messages_disabled?: boolean;
  chat_bubble_skin?: string;
  avatar_ref?: string;
  minor_mode_enabled?: boolean;
  minor_mode_prompt_pending?: boolean;
  minor_mode_prompt_backfilled?: boolean;
  minor_mode_password_configured?: boolean;
  /** 0 until first-run onboarding is done. */
  app_onboarding_completed_at?: number;
  legacy_account?: boolean;
  beta_partner?: boolean;
}

export interface BeingRecord {
  id: string;
  name: string;
  description?: string;
  custom_instruction?: string;
  /** "ostrel_assistant" and "minor_mode" are special to the app; any other value only tells where the being is from. */
  source_type: string;
  avatar_ref?: string;
  avatar_symbol?: string;
  chat_background_ref?: string;
  chat_background_focal_x?: number;
  chat_background_focal_y?: number;
  chat_background_zoom?: number;
  chat_background_surface_transparency?: number | null;
  is_current?: boolean;
  phone_friend_status: "friend" | "pending";
  ostrel_bridge?: string;
  model_id?: string;
  reasoning_enabled?: boolean;
  reasoning_option?: string;
  quality_enabled?: boolean;
  status: "active";
  created_at: number;
  updated_at: number;
}

export interface ChatRecord {
  id: string;
  being_id: string;
  title: string;
  title_icon?: string;
  memory_level: string;
  last_seen_message_id?: number;
  legacy_import_state?: string;
  created_at: number;
  updated_at: number;
}

export interface MessageRecord {
  id: string;
  /** The request id of the send; empty for replies. */
  client_message_id?: string;
  being_id: string;
  chat_id: string;
  role: "user" | "assistant";
  text: string;
  model_display_name?: string;
  caption_error_code?: string;
  caption_request_id?: string;
  asr_error_code?: string;
  asr_request_id?: string;
  thinking?: string;
  thinking_duration_ms?: number;
  recall_count?: number;
  memory_level?: string;
  attachments_json?: string;
  created_at: number;
}

export interface PhoneMessageRecord {
  id: string;
  being_id: string;
  kind: string;
  version: 1;
  payload_json: string;
  role: "user" | "assistant";
  text: string;
  created_at: number;
}

/** One element of a message's `attachments_json`. */
export interface AttachmentRecord {
  id: string;
  client_attachment_id: string;
  file_name: string;
  mime_type: string;
  size: number;
  content_sha256: string;
  duration_ms?: number;
}
