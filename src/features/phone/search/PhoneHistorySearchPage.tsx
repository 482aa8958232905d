/*
 * Searches the phone messages while the user types and lists the hits. The page component only
 * reads the route; `PhoneSearch` holds the input and the chosen being and passes both to
 * `usePhoneHistorySearch`, whose result `Results` draws with a footer for loading, failure or more
 * pages. Pressing a hit opens the conversation at that message and takes the keyword along. An
 * empty being id stands for all beings throughout, and only then does the route offer chips to
 * choose one.
 */
import { useRouter } from "expo-router";
import { useState } from "react";
import { ActivityIndicator, FlatList, Pressable, ScrollView, useWindowDimensions, View } from "react-native";
import { formatMessageTime } from "@/conversation/messages";
import { HistorySearchInput, HistorySearchPreview } from "@/conversation/search";
import { isAssistant } from "@/core/assistant";
import { currentLocale, useTranslation } from "@/core/i18n";
import { useParameter } from "@/core/navigation/useParameter";
import type { BeingIdentity } from "@/data/projections/chats";
import { dismissKeyboard } from "@/platform/keyboard";
import { useAppStore } from "@/session/store";
import { useTimeZone } from "@/session/useTimeZone";
import { useTheme } from "@/slots/theme";
import {
  LoadFailure,
  BeingAvatar,
  ChoiceChip,
  IconBadge,
  ProductButton,
  ProductHeader,
  ProductPage,
  ProductText,
  useGoBack,
  UserAvatar,
} from "@/ui/kit";
import { beingNameOf } from "@/ui/kit/IdentityAvatar";
import { usePhoneModeBeings } from "../usePhoneModeBeings";
import { usePhoneHistorySearch, type PhoneHistoryMatch } from "./usePhoneHistorySearch";

/** Finds what was written on the phone, with one being or with all of them. */
export function PhoneHistorySearchPage() {
  const beingId = useParameter("being_id");
  const keyword = useParameter("keyword");
  const userId = useAppStore((state) => state.userId ?? "");
  // `PhoneSearch` takes its input and being from the props only when it mounts. The key mounts it
  // anew for another user or being, so that neither input nor choice is carried over; a new
  // keyword alone in the route leaves the typed input as it is.
  return <PhoneSearch key={`${userId} ${beingId}`} userId={userId} routeBeingId={beingId} initial={keyword} />;
}

type PhoneSearchProps = { userId: string; routeBeingId: string; initial: string };

function PhoneSearch({ userId, routeBeingId, initial }: PhoneSearchProps) {
  const { t } = useTranslation();
  const router = useRouter();
  // Leads back to the being of the route, not to one chosen with a chip.
  const goBack = useGoBack(routeBeingId ? { pathname: "/phone/chat", params: { being_id: routeBeingId } } : "/phone");
  const beings = usePhoneModeBeings();
  const [input, setInput] = useState(initial);
  // Only the chips change this, and they are shown only if the route names no being. With a being
  // in the route the search stays within that conversation.
  const [beingId, setBeingId] = useState(routeBeingId);
  // Typing " tea " gives "tea". The hook trims the input in the same way, so the highlighted
  // keyword is the one that was searched for.
  const keyword = input.trim();
  const being = beings.find((one) => one.beingId === beingId);
  // An empty being id is fine and means all beings. An id that isn't among the beings of this
  // phone makes the search unavailable, and the hook then finds nothing to search and stays idle.
  const isUnavailable = !userId || (beingId !== "" && !being);
  // Gets the ids of all beings and the chosen one separately, and narrows them itself.
  const search = usePhoneHistorySearch(
    userId,
    beings.map((one) => one.beingId),
    beingId,
    input,
  );
  // Raises the count of submits in the hook, which starts a new search without the typing pause,
  // even if the text is the same.
  const submit = () => {
    dismissKeyboard();
    search.submit();
  };
  // Hits are listed only while they belong to the current input, so the keyword passed on is the
  // one that found this message.
  const open = (match: PhoneHistoryMatch) => {
    dismissKeyboard();
    const params = { being_id: match.beingId, message_id: match.id, keyword };
    router.navigate({ pathname: "/phone/chat/search-history", params });
  };
  // The key of `Results` changes with being and keyword, so each new search starts at the top of a
  // new list. A space typed at the end changes neither and leaves the scroll position alone.
  return (
    <ProductPage>
      <ProductHeader title={t(routeBeingId ? "phone.search.current" : "phone.search.all")} onBack={goBack} />
      <View className="w-full max-w-[640px] flex-1 self-center">
        <View className="gap-2 px-5 pb-3 pt-1">
          <ProductText role="caption" tone="muted" numberOfLines={1} className="px-1">
            {beingId ? t("phone.search.scope", { name: beingNameOf(being) }) : t("phone.search.allScope")}
          </ProductText>
          <HistorySearchInput value={input} onChangeText={setInput} onSubmit={submit} />
        </View>
        {!routeBeingId && <PhoneSearchFilters beings={beings} chosen={beingId} onChoose={setBeingId} />}
        {isUnavailable ? (
          <Hint text={t("chat.search.historyUnavailable")} />
        ) : !keyword ? (
          <Hint text={t("phone.search.initialHint")} />
        ) : (
          <Results
            key={`${beingId} ${keyword}`}
            search={{ ...search, submit }}
            beings={beings}
            keyword={keyword}
            isOfOne={beingId !== ""}
            onOpen={open}
          />
        )}
      </View>
    </ProductPage>
  );
}

const Hint = ({ text }: { text: string }) => (
  <View className="items-center px-10 pt-16">
    <IconBadge name="search" />
    <ProductText tone="secondary" className="mt-4 text-center">
      {text}
    </ProductText>
  </View>
);

type PhoneSearchFiltersProps = { beings: BeingIdentity[]; chosen: string; onChoose: (beingId: string) => void };

function PhoneSearchFilters({ beings, chosen, onChoose }: PhoneSearchFiltersProps) {
  const { t } = useTranslation();
  const { width } = useWindowDimensions();
  // The first chip has an empty id, the same value that means all beings in `PhoneSearch`. For the
  // beings "mira" and "noa" the ids are "", "mira" and "noa".
  const chips = [{ id: "", name: t("phone.search.allBeings") }].concat(
    beings.map((being) => ({ id: being.beingId, name: beingNameOf(being) })),
  );
  // Without growth the row takes only the height of its chips and leaves the rest to the results.
  // A chip gets at most 60% of the window's width, 240 of 400, so a long name can't fill the whole
  // row.
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={{ flexGrow: 0 }}
      contentContainerStyle={{ gap: 8, paddingHorizontal: 20, paddingBottom: 8 }}
    >
      {chips.map(({ id, name }) => (
        <View key={id} style={{ maxWidth: width * 0.6 }}>
          <ChoiceChip
            label={name}
            selected={id === chosen}
            onPress={() => {
              // Taps that a chip handles don't close the keyboard in this scroll view, so it is
              // closed here.
              dismissKeyboard();
              onChoose(id);
            }}
          />
        </View>
      ))}
    </ScrollView>
  );
}

type ResultsProps = {
  /**
   * The state from the hook, but with the `submit` of `PhoneSearch`, which also closes the
   * keyboard.
   */
  search: ReturnType<typeof usePhoneHistorySearch>;
  beings: BeingIdentity[];
  keyword: string;
  /** True when only one being's conversation is searched. The results then don't name the being. */
  isOfOne: boolean;
  onOpen: (match: PhoneHistoryMatch) => void;
};

/**
 * After an error, reaching the end asks for nothing more, and the retry in the footer takes over.
 * The text for no results waits until loading has ended without an error, so it doesn't flash up
 * while the first page is on its way.
 */
function Results({ search, beings, keyword, isOfOne, onOpen }: ResultsProps) {
  const { t } = useTranslation();
  const { matches, loading, error, loadMore } = search;
  return (
    <FlatList
      data={matches}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <ResultRow
          match={item}
          being={beings.find(({ beingId }) => beingId === item.beingId)}
          keyword={keyword}
          isOfOne={isOfOne}
          onPress={() => onOpen(item)}
        />
      )}
      initialNumToRender={12}
      maxToRenderPerBatch={12}
      windowSize={5}
      onEndReached={error ? undefined : loadMore}
      onEndReachedThreshold={0.3}
      onScrollBeginDrag={dismissKeyboard}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      contentContainerStyle={{ paddingHorizontal: 20, paddingBottom: 32 }}
      ListEmptyComponent={loading || error ? undefined : <Hint text={t("chat.search.noResults")} />}
      ListFooterComponent={<ResultsEnd {...search} />}
    />
  );
}

/**
 * Loading comes first, so a retry replaces the failure with the spinner. Nothing is drawn once the
 * last page is there.
 */
function ResultsEnd({ loading, error, hasMore, loadMore, submit }: ResultsProps["search"]) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  if (loading) return <ActivityIndicator color={colors.accent} className="py-6" />;
  // A retry begins a new search at the newest message. Pages found before the failure are dropped
  // and read again.
  if (error) return <LoadFailure inline text={t("phone.search.failed")} onRetry={submit} />;
  if (!hasMore) return null;
  // Does the same as reaching the end of the list. The hook ignores the call if a page is already
  // loading.
  return (
    <View className="items-center py-6">
      <ProductButton label={t("phone.search.more")} variant="secondary" compact action={{ onPress: loadMore }} />
    </View>
  );
}

type ResultRowProps = Pick<ResultsProps, "keyword" | "isOfOne"> & {
  match: PhoneHistoryMatch;
  /**
   * Undefined if the being of the hit is no longer in the list of beings.
   */
  being: BeingIdentity | undefined;
  onPress: () => void;
};

function ResultRow({ match, being, keyword, isOfOne, onPress }: ResultRowProps) {
  const { t } = useTranslation();
  const timeZone = useTimeZone();
  const name = beingNameOf(being);
  const isOwn = match.role === "user";
  // The user's own hits read as "you" within one conversation and also name the being when all are
  // searched. Hits have no other role than "user" and "assistant", so the rest carry the being's
  // name.
  const author = isOwn ? t(isOfOne ? "phone.search.you" : "phone.search.youInBeing", { name }) : name;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      className="flex-row gap-3 border-b border-ostrel-border py-3.5 active:opacity-65"
    >
      <View className="w-[30px] items-center pt-0.5">
        {isOwn ? (
          <UserAvatar size={28} />
        ) : (
          <BeingAvatar
            beingId={being?.beingId}
            name={name}
            symbol={being?.avatarSymbol}
            avatarRef={being?.avatarRef}
            fallback={isAssistant(being) ? "brand" : undefined}
            size={30}
            shape="circle"
          />
        )}
      </View>
      <View className="flex-1 gap-0.5">
        <View className="flex-row items-center gap-2">
          <ProductText role="caption" tone="secondary" numberOfLines={1} className="flex-1">
            {author}
          </ProductText>
          <ProductText role="caption" tone="muted">
            {formatMessageTime(match.createdAt, timeZone, currentLocale(), t("message.yesterday"))}
          </ProductText>
        </View>
        <HistorySearchPreview text={match.preview} keyword={keyword} />
      </View>
    </Pressable>
  );
}
