import { Image, StyleSheet, View, type ViewStyle } from "react-native";
import { currentLocale, useTranslation } from "@/core/i18n";
import type { ChatKeepsake, KeepsakeMaterial } from "@/core/rpc/gen/companion/v1/companion_pb";
import { growthBackground } from "@/presentation/growth/pictures";
import { BeingAvatar, Text, UserAvatar } from "@/presentation/kit";
import { useTheme, type ThemeColors } from "@/presentation/theme";
import { paperLook, type PaperLook } from "./paperLook";

/** A block of a page: a quoted message, or a note that the user wrote. */
export interface KeepsakePagePart {
  text: string;
  annotation?: boolean;
  material?: KeepsakeMaterial;
}

export type PaperWork = Pick<
  ChatKeepsake,
  "kind" | "title" | "layoutAssetKey" | "coverAssetKey" | "beingId" | "privacy"
>;

type KeepsakePaperProps = {
  work: PaperWork;
  parts: KeepsakePagePart[];
  /** Counted from 0. */
  page: number;
  total: number;
  beingAvatarRef?: string;
  compact?: boolean;
};

/** One page of a keepsake, as it is kept and sent to friends. */
export function KeepsakePaper({ work, parts, page, total, beingAvatarRef, compact = false }: KeepsakePaperProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const look = paperLook(work, page);
  const ink = inkOf(look, colors);
  const picture = growthBackground(look.picture);
  return (
    <View
      style={{
        minHeight: compact ? 290 : 540,
        padding: 26,
        paddingLeft: look.margin,
        gap: 18,
        backgroundColor: look.isFilm ? colors.photoStage.background : colors.surfaceRaised,
        borderRadius: look.isNote ? 4 : 12,
        borderWidth: look.isBound ? 5 : 1,
        borderStyle: look.isNote ? "dashed" : "solid",
        borderColor: colors.border,
      }}
    >
      {look.hasRule && (
        <View
          style={[
            styles.rule,
            { left: look.isLong ? 22 : 15, width: look.isBound ? 3 : 1, backgroundColor: colors.border },
          ]}
        />
      )}
      <Text
        allowFontScaling={false}
        style={{
          fontFamily: look.hasChapters ? "Newsreader_500Medium" : "Geist_500Medium",
          fontSize: look.isCover ? 28 : 20,
          lineHeight: look.isCover ? 36 : 32,
          color: ink.text,
        }}
      >
        {work.title || t("growth.works")}
      </Text>
      {look.isFilm && (
        <View style={styles.film}>
          {Array.from({ length: 8 }, (_, index) => (
            <View key={index} style={[styles.perforation, { backgroundColor: ink.muted }]} />
          ))}
        </View>
      )}
      {parts.map((part, index) => (
        <Block key={index} part={part} work={work} look={look} beingAvatarRef={beingAvatarRef} />
      ))}
      {picture && (
        <View
          style={{
            height: look.isCover ? 190 : 110,
            // The picture and the footer stand at the foot of the page, however short the words are.
            marginTop: "auto",
            borderRadius: look.isPostcard ? 2 : 10,
            overflow: "hidden",
          }}
        >
          <Image source={picture} resizeMode="cover" fadeDuration={0} style={styles.picture} />
        </View>
      )}
      <Text
        allowFontScaling={false}
        style={{ fontFamily: "Geist_400Regular", fontSize: 10, lineHeight: 14, color: ink.muted }}
      >
        {`Ostrel · ${t("growth.page", { page: page + 1, total })}`}
      </Text>
    </View>
  );
}

type BlockProps = { part: KeepsakePagePart; work: PaperWork; look: PaperLook; beingAvatarRef?: string };

function Block({ part, work, look, beingAvatarRef }: BlockProps) {
  const { colors } = useTheme();
  const ink = inkOf(look, colors);
  const isLined = look.hasChapters || look.hasDays;
  const frame: ViewStyle = {
    gap: 8,
    paddingTop: look.hasChapters ? 10 : look.hasDays ? 12 : 0,
    borderTopWidth: isLined ? 1 : 0,
    borderColor: colors.border,
  };
  return (
    <View style={frame}>
      {look.isLong && <View style={[styles.dot, { backgroundColor: colors.accentSoft, borderColor: colors.accent }]} />}
      <BlockHead part={part} work={work} ink={ink} beingAvatarRef={beingAvatarRef} />
      <Text
        allowFontScaling={false}
        style={{
          fontFamily: part.annotation ? "Caveat_600SemiBold" : "Geist_400Regular",
          fontSize: part.annotation ? 20 : 15,
          lineHeight: 25,
          color: ink.text,
        }}
      >
        {part.text}
      </Text>
    </View>
  );
}

type BlockHeadProps = Pick<BlockProps, "part" | "work" | "beingAvatarRef"> & { ink: Ink };

function BlockHead({ part: { annotation, material }, work, ink, beingAvatarRef }: BlockHeadProps) {
  const { t } = useTranslation();
  const { names = false, avatars = false, dates = false } = work.privacy ?? {};
  const small = { fontFamily: "Geist_400Regular", fontSize: 11, lineHeight: 16 };
  if (annotation) {
    return (
      <Text allowFontScaling={false} style={{ ...small, color: ink.muted }}>
        {t("growth.annotation")}
      </Text>
    );
  }
  const isUser = material?.role === "user";
  const speaker = names ? (material?.actorName ?? "") : t(isUser ? "growth.me" : "common.being");
  const date = dates && material ? new Date(Number(material.createdAt)).toLocaleDateString(currentLocale()) : "";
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
      <Text allowFontScaling={false} style={{ ...small, color: ink.secondary }}>
        {[speaker, date].filter(Boolean).join(" · ")}
      </Text>
    </View>
  );
}

type Ink = Record<"text" | "secondary" | "muted", string>;

const inkOf = ({ isFilm }: PaperLook, { photoStage, ink, secondary, muted }: ThemeColors): Ink =>
  isFilm
    ? { text: photoStage.text, secondary: photoStage.textSecondary, muted: photoStage.textMuted }
    : { text: ink, secondary, muted };

const styles = StyleSheet.create({
  rule: { position: "absolute", top: 0, bottom: 0 },
  film: { flexDirection: "row", justifyContent: "space-between" },
  perforation: { width: 16, height: 10, borderRadius: 2 },
  dot: { position: "absolute", left: -18, top: 5, width: 8, height: 8, borderRadius: 4, borderWidth: 1 },
  picture: { position: "absolute", left: 0, right: 0, bottom: 0, width: "100%", height: 450 },
});
