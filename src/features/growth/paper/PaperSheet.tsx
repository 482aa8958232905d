import { LinearGradient } from "expo-linear-gradient";
import type { ReactNode } from "react";
import { Image, StyleSheet, View, type ImageStyle, type StyleProp } from "react-native";
import { withAlpha } from "@/slots/theme/color";
import type { PaperLook, PaperPaint } from "./paperLook";
import { paperwork } from "./paperwork";

type PieceProps = { name: keyof typeof paperwork; style: StyleProp<ImageStyle> };

/** A decoration that lies on top of the page. */
export const Piece = ({ name, style }: PieceProps) => (
  <Image source={paperwork[name]} resizeMode="stretch" fadeDuration={0} style={[styles.piece, style]} />
);

const friends = ["bear", "cat"] as const;
const HOLES = [0.08, 0.29, 0.5, 0.71, 0.92];

/** The decorations of each style. */
const furnishings: Record<string, (paint: PaperPaint, page: number) => ReactNode> = {
  "quote-note": () => (
    <Piece
      name="tape"
      style={{ top: -11, left: "50%", width: 100, height: 32, transform: [{ translateX: -50 }, { rotate: "-2deg" }] }}
    />
  ),
  "quote-page": ({ shadow }) => (
    <>
      <LinearGradient
        colors={[withAlpha(shadow, 0.16), withAlpha(shadow, 0.04), withAlpha(shadow, 0)]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 0 }}
        style={styles.gutter}
      />
      <Piece name="bookmark" style={{ top: -4, right: 26, width: 22, height: 92 }} />
    </>
  ),
  "quote-postcard": () => (
    <>
      <Piece name="airmail" style={{ top: 0, left: 0, width: "100%", height: 8 }} />
      <Piece name="airmail" style={{ bottom: 0, left: 0, width: "100%", height: 8 }} />
      <Piece name="postage" style={{ top: 18, right: 14, width: 116, height: 80 }} />
    </>
  ),
  "recap-days": () => (
    <View style={styles.rings}>
      {Array.from({ length: 9 }, (_, index) => (
        <Image key={index} source={paperwork.ring} fadeDuration={0} style={{ width: 14, height: 24.5 }} />
      ))}
    </View>
  ),
  "recap-long": () => (
    <>
      <Piece name="rod" style={{ top: 1, left: 0, width: "100%", height: 22 }} />
      <Piece name="rod" style={{ bottom: 1, left: 0, width: "100%", height: 22 }} />
    </>
  ),
  // Alternates between the friends from page to page.
  "album-margins": (_, page) => (
    <Piece name={friends[page % friends.length]!} style={{ bottom: 57, left: 13, width: 42, height: 42 }} />
  ),
  "cover-season": () => (
    <Piece name="pressed" style={{ top: -6, right: 10, width: 68, height: 104.6, transform: [{ rotate: "24deg" }] }} />
  ),
  "album-bound": ({ tint, border }) => (
    <>
      {HOLES.map((place) => (
        <View
          key={place}
          style={[styles.stitch, { top: `${place * 100}%`, backgroundColor: tint?.border ?? border }]}
        />
      ))}
      <Piece name="seal" style={{ top: 22, right: 20, width: 40, height: 40 }} />
    </>
  ),
};

/** The paper itself: its colour, its fibres, and what is fixed to it. */
export function PaperSheet({ look, paint, page }: { look: PaperLook; paint: PaperPaint; page: number }) {
  return (
    <View pointerEvents="none" style={StyleSheet.absoluteFill}>
      {paint.tint && <View style={[StyleSheet.absoluteFill, { backgroundColor: paint.tint.fill, opacity: 0.55 }]} />}
      {!look.isFilm && <Image source={paperwork.grain} resizeMode="repeat" fadeDuration={0} style={styles.grain} />}
      {look.hasRule && (
        <View
          style={[
            styles.rule,
            { left: look.isLong ? 22 : 15, width: look.isBound ? 3 : 1, backgroundColor: paint.border },
          ]}
        />
      )}
      {furnishings[look.key]?.(paint, page)}
    </View>
  );
}

const styles = StyleSheet.create({
  piece: { position: "absolute" },
  grain: { position: "absolute", top: 0, left: 0, width: "100%", height: "100%" },
  rule: { position: "absolute", top: 0, bottom: 0 },
  gutter: { position: "absolute", top: 0, bottom: 0, left: 0, width: 36 },
  rings: {
    position: "absolute",
    top: -7,
    left: 26,
    right: 26,
    flexDirection: "row",
    justifyContent: "space-between",
  },
  stitch: { position: "absolute", left: 0, width: 16, height: 3 },
});
