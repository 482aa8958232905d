import { useRouter } from "expo-router";
import { useState } from "react";
import type { FeedbackAction } from "@/core/feedback/feedback";
import { useTranslation } from "@/core/i18n";
import { protocolErrorDisplayMessage } from "@/core/rpc/protocolErrors";
import { useClientSettings } from "@/core/settings/clientSettings";
import type { ReplyFailure } from "@/data/realtime/realtimeStore";
import { AppFeedback } from "@/ui/feedback";
import { ContactSheet } from "@/ui/sheets/ContactSheet";

type RequestFailureNoticeProps = {
  failure: Pick<ReplyFailure, "actions" | "code" | "reason" | "content_categories">;
  /** The being that should have answered. */
  beingId: string;
  visible: boolean;
  onDismiss: () => void;
  /** Absent where the request can't be tried again. */
  onRetry?: () => void;
  onEdit?: () => void;
};

/** Says why a being didn't answer, with what the user can do about it. */
export function RequestFailureNotice({ failure, beingId, visible, onDismiss, ...own }: RequestFailureNoticeProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const [contactOpen, setContactOpen] = useState(false);
  const groups = useClientSettings(({ values }) => values.contact.officialQqGroups);

  const handlers: Record<string, (() => void) | undefined> = {
    retry: own.onRetry,
    edit: own.onEdit,
    select_model: () => router.navigate({ pathname: "/models", params: { beingId } }),
  };
  const actions = (failure.actions ?? []).flatMap((key): FeedbackAction[] => {
    // The server may name actions that this version doesn't know. They all open the contact sheet.
    const onPress = key in handlers ? handlers[key] : () => setContactOpen(true);
    const emphasis = key === "retry" ? "primary" : "secondary";
    const label = t(`errors.actions.${key}`, { defaultValue: t("errors.actions.contact") });
    return onPress ? [{ key, label, emphasis, onPress }] : [];
  });

  return (
    <>
      <AppFeedback
        visible={visible && !contactOpen}
        message={protocolErrorDisplayMessage(failure)}
        actions={actions}
        onDismiss={onDismiss}
      />
      <ContactSheet visible={contactOpen} officialQQGroups={groups} onClose={() => setContactOpen(false)} />
    </>
  );
}
