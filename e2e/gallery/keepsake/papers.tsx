/*
 * Draws the packaged paper styles in English and Chinese. Without `asked`, the page embeds itself
 * twice, once for each language; with it, the page switches language and draws the papers. Each
 * embedded page sets the height of its own frame and then sends a "drawn" event to the outer page,
 * which shows its labels when both frames have a height.
 */
import { useLocalSearchParams } from "expo-router";
import { useEffect, useState } from "react";
import { ScrollView, Text, View } from "react-native";
import { changeLanguage, useTranslation, type AppLanguage } from "@/core/i18n";
import type { KeepsakeMaterial } from "@/core/rpc/gen/companion/v1/companion_pb";
import { KeepsakePaper } from "@/features/growth/paper/KeepsakePaper";
import { paginateKeepsake } from "@/features/growth/works/keepsakePages";
import { packagedGrowthAssets, type PackagedGrowthAsset } from "@/ui/growth/catalog";

const WIDTH = 350;
const GAP = 20;

const said = {
  en: {
    title: "The night train",
    short: ["Sleep well. I'll keep the light on."],
    long: [
      "I keep thinking about the night train to the coast. You had the window, I had the bad coffee, and neither of us wanted to sleep before the sea came up.",
      "I remember. You said the villages looked like somebody had spilled a box of matches, one by one, all the way to the water. I have never seen a lit window since without thinking of it.",
      "Then let's take it again in spring. Same seats, same coffee. I'll write down what you say this time.",
    ],
    note: "We did go. April, seats 41 and 42.",
  },
  "zh-CN": {
    title: "那趟夜车",
    short: ["晚安。灯我给你留着。"],
    long: [
      "我老是想起去海边的那趟夜车。你靠着窗，我捧着一杯难喝的咖啡，谁都不肯在看到海之前睡着。",
      "我记得。你说沿路的村子像谁打翻了一盒火柴，一根一根亮着，一直亮到水边。从那以后，我每次看见亮着的窗户都会想起这句话。",
      "那我们春天再坐一次吧。还是那两个座位，还是那杯咖啡。这次你说的话，我都写下来。",
    ],
    note: "四月真的去了，41 和 42 座。",
  },
};

/**
 * Builds the sample work for a style. The short version is one line from the assistant; the long
 * one goes user, assistant, user and adds the note.
 */
function workOf({ kind, id, keepsake_kind }: PackagedGrowthAsset, language: AppLanguage, isLong: boolean) {
  const { title, short, long, note } = said[language];
  // Recaps and albums get a fixed layout and use the style as their cover: an album has the layout
  // "album-margins" and the style's id as `coverAssetKey`. For the other styles this is falsy, so
  // the style is the layout and the cover stays empty.
  const pages = keepsake_kind && { recap: "recap-days", album: "album-margins" }[keepsake_kind];
  return {
    kind: keepsake_kind ?? kind,
    title,
    layoutAssetKey: pages ?? id,
    coverAssetKey: pages ? id : "",
    beingId: "",
    annotation: isLong ? note : "",
    materials: (isLong ? long : short).map(
      (text, index) => ({ text, role: isLong && index !== 1 ? "user" : "assistant" }) as KeepsakeMaterial,
    ),
  };
}

/** Every style in one language: with one short line, and with three long messages and a note. */
function Papers({ language }: { language: AppLanguage }) {
  return packagedGrowthAssets
    .filter(({ kind }) => ["quote", "recap", "cover", "album"].includes(kind))
    .map((style) => (
      <View key={style.id} style={{ flexDirection: "row", alignItems: "flex-start", gap: GAP }}>
        {[false, true].flatMap((isLong) => {
          const work = workOf(style, language, isLong);
          // One work may fill several papers. The third argument of `map` is the whole array, and
          // its length is the page total that each paper is given.
          return paginateKeepsake(work).map((parts, page, { length }) => (
            <View key={`${isLong} ${page}`} style={{ width: WIDTH }}>
              <KeepsakePaper work={work} parts={parts} page={page} total={length} />
            </View>
          ));
        })}
      </View>
    ));
}

/**
 * Queries the document on each call, so it sees the current inline heights.
 */
const frames = () => Array.from(document.querySelectorAll("iframe"));

/** A page can only be in one language, so each language has a frame with a page of its own. */
function BothLanguages() {
  const [isDrawn, setDrawn] = useState(false);
  useEffect(() => {
    // An inline height is an empty string until the embedded page sets it. The first frame to
    // finish therefore still gives false, and the second gives true.
    const look = () => setDrawn(frames().every(({ style }) => style.height));
    window.addEventListener("drawn", look);
    return () => window.removeEventListener("drawn", look);
  }, []);
  // A frame is 3 × 350 + 4 × 20 = 1130 wide: three papers, two gaps between them and the padding
  // on both sides.
  return (
    <ScrollView contentContainerStyle={{ flexDirection: "row" }}>
      {(["en", "zh-CN"] as const).map((one) => (
        <View key={one}>
          {/* Appears last, because the gallery's script takes its picture as soon as a page has a text. */}
          {isDrawn && <Text>{one}</Text>}
          <iframe
            src={`/keepsake/papers?asked=${one}`}
            title={one}
            style={{ border: 0, maxWidth: "none", width: 3 * WIDTH + 4 * GAP }}
          />
        </View>
      ))}
    </ScrollView>
  );
}

export default function KeepsakePapers() {
  const { asked } = useLocalSearchParams<{ asked?: AppLanguage }>();
  const { language } = useTranslation();
  // Does nothing on the outer page, which has no `asked`. `void` keeps the result of the call from
  // being returned as a cleanup.
  useEffect(() => void (asked && changeLanguage(asked)), [asked]);
  if (!asked) return <BothLanguages />;
  // The language changes in an effect, after the first render. Until it has arrived, only a
  // placeholder is drawn, so no height is reported for papers in the wrong language.
  if (asked !== language) return <Text>…</Text>;
  return (
    <View
      style={{ padding: GAP, gap: 2 * GAP }}
      onLayout={({ nativeEvent: { layout } }) => {
        // The height must be set before the event goes out, because the listener checks it at
        // once. `frameElement` is null when the page is opened on its own, and then no height is
        // set.
        (window.frameElement as HTMLElement | null)?.style.setProperty("height", `${layout.height}px`);
        // The event is dispatched on the parent's window, where `BothLanguages` listens; each new
        // layout sends it again.
        window.parent.dispatchEvent(new Event("drawn"));
      }}
    >
      <Papers language={asked} />
    </View>
  );
}
