/*
 * Takes a keyword from the user and lists the matching messages with one being, grouped by chat.
 * Each change of the input goes to useChatHistorySearch, and its outcome decides what stands below
 * the field: a hint, a failure, a notice of no results, a spinner or the list. Groups can be shown
 * while the search is still running; the list then ends in a spinner and the totals are left out.
 * Pressing a match opens it on a page of its own, with the ids and the keyword as parameters.
 */
import { useRouter } from "expo-router";
import { memo, useState } from "react";
import { ActivityIndicator, Pressable, SectionList, View } from "react-native";
import { HistorySearchInput, HistorySearchPreview } from "@/conversation/search";
import { useTranslation } from "@/core/i18n";
import { useParameter } from "@/core/navigation/useParameter";
import { dismissKeyboard } from "@/platform/keyboard";
import { useAvailableBeings } from "@/session/available";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { IconBadge, ProductHeader, ProductPage, ProductText, useGoBack } from "@/ui/kit";
import { beingNameOf } from "@/ui/kit/IdentityAvatar";
import type { HistorySearchGroup, HistorySearchMatch } from "./chatHistory";
import { useChatHistorySearch } from "./useChatHistorySearch";

/** Searches the messages with one being, in the local database. */
export function ChatHistorySearchPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const router = useRouter();
  const goBack = useGoBack("/chat");
  const beingId = useParameter("beingId").trim();
  const [input, setInput] = useState("");
  // Input of spaces alone counts as empty and shows the hint. The hook gets the input as typed,
  // while the previews and the opened page get this trimmed form.
  const keyword = input.trim();
  // Undefined as long as there is no outcome, which is drawn as a spinner without a list.
  const outcome = useChatHistorySearch(beingId, input);
  const name = beingNameOf(useAvailableBeings().find((being) => being.beingId === beingId));

  const open = ({ chatId, messageId }: HistorySearchMatch) => {
    // A row can be pressed while the keyboard is open, so it is closed before the page changes.
    dismissKeyboard();
    router.navigate({ pathname: "/chat/search-history", params: { beingId, chatId, messageId, keyword } });
  };
  // The order of the cases matters. The empty keyword comes first, so clearing the field hides old
  // results or a failure at once. The comparison with 0 is false for a missing outcome, which
  // therefore goes on to the spinner and isn't taken for a search without results.
  return (
    <ProductPage>
      <ProductHeader title={t("chat.search.title")} onBack={goBack} />
      <View className="w-full max-w-[640px] flex-1 self-center">
        <View className="px-5 pb-2 pt-1">
          <HistorySearchInput value={input} onChangeText={setInput} />
        </View>
        {!keyword ? (
          <SearchNotice title={t("chat.search.initialTitle")} text={t("chat.search.initialDescription")} />
        ) : outcome?.failed ? (
          <SearchNotice title={t("chat.search.historyLoadFailed")} />
        ) : outcome?.groups.length === 0 ? (
          <SearchNotice title={t("chat.search.noResults")} text={t("chat.search.noResultsScope", { name })} />
        ) : (
          <>
            <Summary groups={outcome?.searching ? undefined : outcome?.groups} />
            {outcome ? (
              <Results {...outcome} keyword={keyword} onOpen={open} />
            ) : (
              <ActivityIndicator color={colors.accent} style={{ marginTop: 40 }} />
            )}
          </>
        )}
      </View>
    </ProductPage>
  );
}

function SearchNotice({ title, text }: { title: string; text?: string }) {
  return (
    <View className="items-center px-10 pt-16">
      <IconBadge name="search" />
      <ProductText role="label" className="mt-4 text-center">
        {title}
      </ProductText>
      {text && (
        <ProductText role="caption" tone="muted" className="mt-1 max-w-[260px] text-center">
          {text}
        </ProductText>
      )}
    </View>
  );
}

function Summary({ groups }: { groups?: HistorySearchGroup[] }) {
  const { t } = useTranslation();
  // Groups with 3, 1 and 2 matches give 6 matches in 3 chats. Without groups, which is the case
  // until the search has finished, only the heading is drawn, so the user doesn't see totals that
  // are still growing.
  const count = groups?.reduce((sum, { matches }) => sum + matches.length, 0);
  return (
    <View className="flex-row items-center justify-between px-6 pb-1 pt-3">
      <ProductText role="caption" tone="secondary">
        {t("chat.search.matches")}
      </ProductText>
      {groups && (
        <ProductText role="caption" tone="muted">
          {`${t("chat.search.summaryMatches", { count })} · ${t("chat.search.summaryChats", { count: groups.length })}`}
        </ProductText>
      )}
    </View>
  );
}

type ResultsProps = {
  groups: HistorySearchGroup[];
  /** More chats follow. */
  searching: boolean;
  keyword: string;
  /**
   * Gets the whole match, because opening it takes both the chat's id and the message's.
   */
  onOpen: (match: HistorySearchMatch) => void;
};

/** Draws only what is in view: a common word may stand in every message. */
function Results({ groups, searching, keyword, onOpen }: ResultsProps) {
  const { colors } = useTheme();
  // SectionList takes its rows from data, so each group's matches are repeated under that name,
  // while the section header still counts matches. The message id is the row's key and so must not
  // occur twice in a group. Taps are "handled" so that the first one opens a row even with the
  // keyboard up; dragging the list closes the keyboard.
  return (
    <SectionList
      sections={groups.map((group) => ({ ...group, data: group.matches }))}
      keyExtractor={(match) => match.messageId}
      renderSectionHeader={({ section }) => <GroupHeader title={section.title} count={section.matches.length} />}
      renderItem={({ item, index, section }) => (
        <MatchRow
          match={item}
          keyword={keyword}
          first={index === 0}
          last={index === section.data.length - 1}
          onOpen={onOpen}
        />
      )}
      ListFooterComponent={
        searching ? <ActivityIndicator color={colors.accent} style={{ marginTop: 24 }} /> : undefined
      }
      stickySectionHeadersEnabled={false}
      keyboardShouldPersistTaps="handled"
      onScrollBeginDrag={dismissKeyboard}
      overScrollMode="never"
      showsVerticalScrollIndicator={false}
      contentContainerStyle={{ paddingHorizontal: 20, paddingBottom: 32 }}
    />
  );
}

function GroupHeader({ title, count }: { title: string; count: number }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  // The title takes the free width and is cut to one line, so a long one doesn't push the count
  // out of the row.
  return (
    <View className="flex-row items-center gap-2 px-1 pb-2 pt-5">
      <PresentationIcon name="message-circle" size={16} color={colors.accent} />
      <ProductText role="label" numberOfLines={1} className="flex-1">
        {title}
      </ProductText>
      <ProductText role="caption" tone="muted">
        {t("chat.search.groupCount", { count })}
      </ProductText>
    </View>
  );
}

/**
 * The position within the group, not within the whole list, since each group is drawn as a card of
 * its own.
 */
type MatchRowProps = Pick<ResultsProps, "keyword" | "onOpen"> & {
  match: HistorySearchMatch;
  first: boolean;
  last: boolean;
};

const MatchRow = memo(function MatchRow({ match, keyword, first, last, onOpen }: MatchRowProps) {
  const { colors } = useTheme();
  // Joins the rows of a group into one card. Of three rows, the first has round top corners, the
  // second only a line above it, and the third that line and round bottom corners. A single match
  // is first and last at once, so all its corners are round and it has no line.
  const corners = `${first ? "rounded-t-[18px]" : "border-t border-ostrel-border"} ${last ? "rounded-b-[18px]" : ""}`;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onOpen(match)}
      className={`flex-row items-center gap-3 bg-ostrel-surface-raised py-3.5 pl-4 pr-3 active:bg-ostrel-hover ${corners}`}
    >
      <View className="flex-1">
        <HistorySearchPreview text={match.preview} keyword={keyword} />
      </View>
      <PresentationIcon name="chevron-right" size={18} color={colors.muted} />
    </Pressable>
  );
});
