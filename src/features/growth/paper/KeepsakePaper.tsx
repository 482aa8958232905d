/*
 * Renders a keepsake page from a work and the parts that belong on it. The work and page number
 * give a look, and the look with the current theme gives the colors; these two steer the sheet,
 * title, blocks and picture. Each block has a head that obeys the work's privacy settings, and a
 * text in print or handwriting. The texts turn off font scaling, so the device's text size doesn't
 * change the layout.
 */
import { StyleSheet, View, type ViewStyle } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { ChatKeepsake, KeepsakeMaterial } from "@/core/rpc/gen/companion/v1/companion_pb";
import { localDay } from "@/core/shared/zonedDates";
import { useTimeZone } from "@/session/useTimeZone";
import { useTheme } from "@/slots/theme";
import { growthBackground } from "@/ui/growth/pictures";
import { BeingAvatar, Text, UserAvatar } from "@/ui/kit";
import { Handwriting, Lettering } from "./Lettering";
import { paperLook, paperPaint, paperTitle, type PaperLook, type PaperPaint } from "./paperLook";
import { PaperPicture } from "./PaperPicture";
import { PaperSheet, Piece } from "./PaperSheet";

/** A block of a page: a quoted message, or a note that the user wrote. */
export interface KeepsakePagePart {
  text: string;
  annotation?: boolean;
  /**
   * Source of the speaker and date in the head. It is ignored for an annotation.
   */
  material?: KeepsakeMaterial;
}

/**
 * Only the fields needed for drawing, so a sample that was never saved can be drawn too. Such a
 * sample may leave out `privacy`.
 */
type PaperWork = Pick<ChatKeepsake, "kind" | "title" | "layoutAssetKey" | "coverAssetKey" | "beingId" | "privacy">;

type KeepsakePaperProps = {
  work: PaperWork;
  parts: KeepsakePagePart[];
  /** Counted from 0. */
  page: number;
  /**
   * Only printed at the foot, next to `page + 1`: page 0 of 3 is shown as page 1. It doesn't split
   * anything, so the caller must pass just the parts of this page.
   */
  total: number;
  beingAvatarRef?: string;
  /**
   * Lowers the minimum height from 540 to 290. The text keeps its size, and longer content still
   * makes the page grow.
   */
  compact?: boolean;
};

/** One page of a keepsake, as it is kept and sent to friends. */
export function KeepsakePaper({ work, parts, page, total, beingAvatarRef, compact = false }: KeepsakePaperProps) {
  const { t } = useTranslation();
  const { colors, resolvedTheme } = useTheme();
  // Depends on the page as well as the work, so pages of one keepsake can look different.
  const look = paperLook(work, page);
  const paint = paperPaint(look, resolvedTheme, colors);
  const title = paperTitle(t, work);
  // A look whose picture isn't found simply gets none.
  const picture = growthBackground(look.picture);
  return (
    <View
      style={{
        minHeight: compact ? 290 : 540,
        padding: 26,
        paddingLeft: look.margin,
        gap: 18,
        overflow: "hidden",
        backgroundColor: paint.paper,
        borderRadius: look.isNote ? 4 : 12,
        borderWidth: look.isBound ? 5 : 1,
        borderStyle: look.isNote ? "dashed" : "solid",
        borderColor: paint.border,
      }}
    >
      <PaperSheet look={look} paint={paint} page={page} />
      <Text
        allowFontScaling={false}
        style={{
          fontFamily: "Geist_500Medium",
          fontSize: look.isCover ? 28 : 20,
          lineHeight: 32,
          color: paint.text,
          textAlign: look.hasChapters ? "center" : "left",
          marginRight: besideTitle[look.key],
        }}
      >
        {look.hasChapters ? (
          <Lettering text={title} latin="Newsreader_500Medium" chinese={{ fontFamily: "serif" }} />
        ) : (
          title
        )}
      </Text>
      {look.hasChapters && <Piece name="fleuron" style={styles.fleuron} />}
      {look.isFilm && <Perforation color={paint.muted} />}
      {parts.map((part, index) => (
        <Block key={index} part={part} work={work} look={look} paint={paint} beingAvatarRef={beingAvatarRef} />
      ))}
      {picture && <PaperPicture source={picture} look={look} paint={paint} />}
      {look.isFilm && <Perforation color={paint.muted} />}
      <Text
        allowFontScaling={false}
        style={{ fontFamily: "Geist_400Regular", fontSize: 10, lineHeight: 14, color: paint.muted }}
      >
        {`Ostrel · ${t("growth.page", { page: page + 1, total })}`}
      </Text>
    </View>
  );
}

/** Space to the right of the title, for the decoration in the upper right corner. */
const besideTitle: Record<string, number | undefined> = {
  "quote-postcard": 100,
  "quote-page": 34,
  "cover-season": 72,
  "album-bound": 44,
};

/**
 * A strip of eight holes, spread over the full width. A film look has one above the blocks and one
 * below them and the picture.
 */
const Perforation = ({ color }: { color: string }) => (
  <View style={styles.film}>
    {Array.from({ length: 8 }, (_, index) => (
      <View key={index} style={[styles.hole, { backgroundColor: color }]} />
    ))}
  </View>
);

type BlockProps = {
  part: KeepsakePagePart;
  work: PaperWork;
  look: PaperLook;
  paint: PaperPaint;
  beingAvatarRef?: string;
};

function Block({ part, work, look, paint, beingAvatarRef }: BlockProps) {
  const { colors } = useTheme();
  // Chapters and days both get a line above each block, including the first. If a look had both,
  // the chapter padding of 10 would win over the 12 for days.
  const isLined = look.hasChapters || look.hasDays;
  const frame: ViewStyle = {
    gap: 8,
    paddingTop: look.hasChapters ? 10 : look.hasDays ? 12 : 0,
    borderTopWidth: isLined ? 1 : 0,
    borderColor: paint.border,
  };
  return (
    <View style={frame}>
      {look.isLong && <View style={[styles.dot, { backgroundColor: colors.accentSoft, borderColor: colors.accent }]} />}
      <BlockHead part={part} work={work} paint={paint} beingAvatarRef={beingAvatarRef} />
      <Text
        allowFontScaling={false}
        style={{
          fontFamily: "Geist_400Regular",
          fontSize: part.annotation ? 20 : 15,
          lineHeight: 25,
          color: paint.text,
        }}
      >
        {part.annotation ? <Handwriting text={part.text} /> : part.text}
      </Text>
    </View>
  );
}

type BlockHeadProps = Pick<BlockProps, "part" | "work" | "paint" | "beingAvatarRef">;

/**
 * An annotation gets a fixed label and skips speaker, avatar and date, whatever the privacy
 * settings say.
 */
function BlockHead({ part: { annotation, material }, work, paint, beingAvatarRef }: BlockHeadProps) {
  const { t } = useTranslation();
  const timeZone = useTimeZone();
  // Anything not explicitly allowed stays hidden, also when the work has no privacy settings at
  // all.
  const { names = false, avatars = false, dates = false } = work.privacy ?? {};
  const small = { fontFamily: "Geist_400Regular", fontSize: 11, lineHeight: 16 };
  if (annotation) {
    return (
      <Text allowFontScaling={false} style={{ ...small, color: paint.muted }}>
        {t("growth.annotation")}
      </Text>
    );
  }
  // A part without material counts as spoken by the being.
  const isUser = material?.role === "user";
  // With names off, a general word replaces the name. With names on but none known, this is empty
  // and gets filtered out below, so a head with only a date has no stray separator.
  const speaker = names ? (material?.actorName ?? "") : t(isUser ? "growth.me" : "common.being");
  // The day depends on the time zone: a message sent around midnight can fall on different dates
  // for different zones.
  const date = dates && material ? localDay(material.createdAt, timeZone) : "";
  return (
    <View className="flex-row items-center gap-2">
      {avatars &&
        (isUser ? (
          <UserAvatar size={28} />
        ) : (
          <BeingAvatar
            size={28}
            shape="circle"
            beingId={work.beingId}
            avatarRef={beingAvatarRef}
            name={material?.actorName || "Being"}
          />
        ))}
      <Text allowFontScaling={false} style={{ ...small, color: paint.secondary }}>
        {[speaker, date].filter(Boolean).join(" · ")}
      </Text>
    </View>
  );
}

/**
 * The dot lies outside its block, from 18 to 10 units left of it, so a look that uses it needs a
 * left margin wide enough, as the page clips what overflows. The fleuron's negative margins cut
 * the space it takes from 22 to 14.
 */
const styles = StyleSheet.create({
  film: { flexDirection: "row", justifyContent: "space-between" },
  hole: { width: 16, height: 10, borderRadius: 2 },
  dot: { position: "absolute", left: -18, top: 5, width: 8, height: 8, borderRadius: 4, borderWidth: 1 },
  fleuron: { position: "relative", alignSelf: "center", width: 120, height: 22, marginVertical: -4 },
});
