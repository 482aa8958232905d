import { useState, type ReactNode } from "react";
import { ActivityIndicator, Pressable, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { MessageMarkdown } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { letterKind } from "@/core/letterKinds";
import type { MailboxItem } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useMailboxStore } from "@/session/account/mailbox";
import { useTheme } from "@/slots/theme";
import { AppFeedback } from "@/ui/feedback";
import { IconButton, ProductText } from "@/ui/kit";
import { ProductBottomSheet, SheetHead } from "@/ui/sheets";
import { useGuardedChange } from "@/ui/touch/TouchGuard";
import { LetterMark } from "./LetterMark";
import { formatMailboxDetailTime, useLetterTimeZone } from "./letterTime";

/** The sheet that shows letters over any page: the list of unread ones, or one letter in full. */
export function MailboxDetailSheet() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const mailbox = useMailboxStore();
  const { error, closeList, closeDetail, clearError } = mailbox;
  const isOpen = mailbox.listVisible || mailbox.detailLoading || mailbox.detail !== null;
  // Keeps the last content while the sheet closes.
  const [shown, setShown] = useState(mailbox);
  if (isOpen && shown !== mailbox) setShown(mailbox);
  const { detail, detailLoading } = shown;
  const showsLetter = detail !== null || detailLoading;
  const close = showsLetter ? closeDetail : closeList;
  // The sheet shrinks when a letter opens. The second half of a double tap would then land beside the sheet and close
  // it.
  useGuardedChange(showsLetter);

  let header: ReactNode;
  if (detail) header = <LetterHead letter={detail} onClose={close} />;
  else if (!showsLetter) header = <SheetHead title={t("inbox.unreadTitle")} onClose={close} />;

  const contentKey = detail ? `${detail.kind}:${detail.sourceId}` : detailLoading ? "loading" : "unread";
  return (
    <>
      <ProductBottomSheet
        layout="content"
        visible={isOpen}
        maxHeight={showsLetter ? "85%" : "60%"}
        contentKey={contentKey}
        header={header}
        onClose={close}
      >
        <View style={showsLetter && { paddingBottom: Math.max(20, bottom + 12) }}>
          {detail && <LetterBody letter={detail} />}
          {detailLoading && !detail && <ActivityIndicator color={colors.accent} className="py-16" />}
          {!showsLetter && <UnreadLetters />}
        </View>
      </ProductBottomSheet>
      <AppFeedback message={error} onDismiss={clearError} />
    </>
  );
}

function LetterHead({ letter, onClose }: { letter: MailboxItem; onClose: () => void }) {
  const { t, language } = useTranslation();
  const timeZone = useLetterTimeZone();
  const { label, tone } = letterKind(letter);
  const { occurredAt, logAttachment } = letter;
  return (
    <View className="gap-2 pb-4 pl-5 pr-3">
      <View className="flex-row items-start gap-3">
        <LetterMark isOpen letter={letter} />
        <View className="flex-1 gap-0.5">
          <ProductText role="caption" tone={tone}>
            {letter.isEdited ? `${t(label)} · ${t("inbox.edited")}` : t(label)}
          </ProductText>
          <ProductText role="title" accessibilityRole="header">
            {letter.title}
          </ProductText>
        </View>
        <IconButton icon="x" label={t("inbox.closeLetter")} tone="secondary" onPress={onClose} />
      </View>
      <ProductText role="caption" tone="muted">
        {formatMailboxDetailTime(occurredAt, timeZone, language)}
      </ProductText>
      {logAttachment && (
        <ProductText role="caption" tone="muted">
          {t(logAttachment.expired ? "inbox.logsExpired" : "inbox.logsAttached")}
        </ProductText>
      )}
    </View>
  );
}

function LetterBody({ letter }: { letter: MailboxItem }) {
  const { t } = useTranslation();
  const { isReceived, signature } = letterKind(letter);
  return (
    <View className="mx-5 gap-4 border-t border-ostrel-border pt-4">
      {isReceived ? (
        <>
          <MessageMarkdown text={letter.body} selectable />
          {signature && (
            <ProductText tone="secondary" className="text-right">
              {t(signature)}
            </ProductText>
          )}
        </>
      ) : (
        <ProductText tone="secondary" selectable>
          {letter.body}
        </ProductText>
      )}
    </View>
  );
}

function UnreadLetters() {
  const { unreadItems, nextCursor, loading, openDetail, loadMore } = useMailboxStore();
  return (
    <View className="px-3 pb-6">
      {unreadItems.map((letter) => (
        <Pressable
          key={String(letter.sourceId)}
          accessibilityRole="button"
          accessibilityLabel={letter.title}
          onPress={() => void openDetail(letter)}
          className="gap-0.5 rounded-2xl px-2 py-3 active:bg-ostrel-hover"
        >
          <ProductText role="label">{letter.title}</ProductText>
          <ProductText role="caption" tone="secondary" numberOfLines={2}>
            {letter.summary}
          </ProductText>
        </Pressable>
      ))}
      {nextCursor !== "" && <LoadMoreRow loading={loading} onPress={() => void loadMore()} />}
    </View>
  );
}

export function LoadMoreRow({ loading, onPress }: { loading: boolean; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("inbox.loadMore")}
      disabled={loading}
      onPress={onPress}
      className="min-h-12 items-center justify-center active:opacity-65"
    >
      {loading ? (
        <ActivityIndicator color={colors.accent} />
      ) : (
        <ProductText role="label" tone="accent">
          {t("inbox.loadMore")}
        </ProductText>
      )}
    </Pressable>
  );
}
