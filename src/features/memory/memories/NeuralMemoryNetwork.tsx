import { memo, useState } from "react";
import { Pressable, useWindowDimensions, View } from "react-native";
import { Circle, Defs, Ellipse, G, Path, RadialGradient, Stop, Svg } from "react-native-svg";
import { useTranslation } from "@/core/i18n";
import type { HippocampusEntry } from "@/core/rpc/gen/companion/v1/companion_pb";
import { withAlpha } from "@/slots/theme";
import { Text } from "@/ui/kit";
import type { HippocampusPalette } from "../frame/palette";
import { entryTitle } from "./entryTexts";
import { createCloud, figureSize, LABEL, labelPlace, SPACE } from "./network";

const hotspots = [
  [198, 134],
  [403, 163],
  [251, 208],
];

/** The glows end softly, a little outside the figure. */
const GLOW = 48;
const across = `${(-100 * GLOW) / SPACE.width}%` as const;
const down = `${(-100 * GLOW) / SPACE.height}%` as const;
const glowRoom = { left: across, right: across, top: down, bottom: down };

type NeuralMemoryNetworkProps = {
  /** The first three are pinned on the figure. */
  entries: HippocampusEntry[];
  total: number;
  palette: HippocampusPalette;
  height: number;
  onSelect: (entry: HippocampusEntry) => void;
};

/** What a being remembers, as a cloud of cells with the newest memories in it. */
export const NeuralMemoryNetwork = memo(function NeuralMemoryNetwork(props: NeuralMemoryNetworkProps) {
  const { entries, total, palette, height, onSelect } = props;
  const { t } = useTranslation();
  const window = useWindowDimensions();
  const size = figureSize(height, window.width, window.fontScale);
  const pinned = entries.slice(0, hotspots.length);
  return (
    <View className="items-center">
      <View style={size}>
        <Cloud palette={palette} pinned={pinned.length} />
        {pinned.map((entry, index) => (
          <Label
            key={`${entry.kind} ${entry.id}`}
            text={entryTitle(entry, t)}
            place={labelPlace(index, size)}
            palette={palette}
            onPress={() => onSelect(entry)}
          />
        ))}
      </View>
      <Text
        style={{
          color: palette.muted,
          fontFamily: "Geist_400Regular",
          fontSize: 12,
          letterSpacing: 0.4,
          lineHeight: 16,
          textAlign: "center",
        }}
      >
        {total > 0 ? t("hippocampus.count", { count: total }) : t("hippocampus.emptyNetwork")}
      </Text>
    </View>
  );
});

const Cloud = memo(function Cloud({ palette, pinned }: { palette: HippocampusPalette; pinned: number }) {
  const [{ cells, fibres }] = useState(createCloud);
  const { glow, mist, warm, filament } = palette;
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      className="absolute"
      style={glowRoom}
    >
      <Svg
        width="100%"
        height="100%"
        viewBox={`${SPACE.x - GLOW} ${SPACE.y - GLOW} ${SPACE.width + 2 * GLOW} ${SPACE.height + 2 * GLOW}`}
        preserveAspectRatio="xMidYMid meet"
      >
        <Defs>
          <RadialGradient id="hip-mist">
            <Stop offset="0" stopColor={glow} stopOpacity={0.27} />
            <Stop offset="0.5" stopColor={glow} stopOpacity={0.14} />
            <Stop offset="1" stopColor={glow} stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id="hip-halo">
            <Stop offset="0" stopColor={mist} stopOpacity={0.35} />
            <Stop offset="1" stopColor={mist} stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id="hip-warmth">
            <Stop offset="0" stopColor={warm} stopOpacity={0.2} />
            <Stop offset="1" stopColor={warm} stopOpacity={0} />
          </RadialGradient>
        </Defs>
        <Ellipse cx={224} cy={145} rx={181} ry={157} fill="url(#hip-mist)" />
        <Ellipse cx={376} cy={133} rx={176} ry={157} fill="url(#hip-halo)" />
        <Ellipse cx={294} cy={206} rx={91} ry={77} fill="url(#hip-warmth)" />
        {fibres.map(({ path, opacity }) => (
          <Path key={path} d={path} fill="none" stroke={filament} strokeWidth={0.65} opacity={opacity} />
        ))}
        {cells.map(({ x, y, radius, opacity }) => (
          <Circle key={`${x} ${y}`} cx={x} cy={y} r={radius} fill={filament} opacity={opacity} />
        ))}
        {hotspots.slice(0, pinned).map(([x, y]) => (
          <G key={x}>
            <Circle cx={x} cy={y} r={14} fill="url(#hip-warmth)" />
            <Circle cx={x} cy={y} r={2.5} fill={warm} opacity={0.8} />
          </G>
        ))}
      </Svg>
    </View>
  );
});

type LabelProps = {
  text: string;
  place: { left: number; top: number };
  palette: HippocampusPalette;
  onPress: () => void;
};

const Label = ({ text, place, palette, onPress }: LabelProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={text}
    onPress={onPress}
    className="absolute items-center justify-center active:opacity-55"
    style={{ ...place, width: LABEL.width, minHeight: LABEL.height }}
  >
    <View
      className="size-4 items-center justify-center rounded-full"
      style={{ backgroundColor: withAlpha(palette.warm, 0x15 / 255) }}
    >
      <View className="size-1 rounded-full" style={{ backgroundColor: palette.warm }} />
    </View>
    <Text
      numberOfLines={1}
      maxFontSizeMultiplier={1.4}
      style={{
        backgroundColor: withAlpha(palette.background, 0xd9 / 255),
        borderRadius: 8,
        color: palette.muted,
        fontFamily: "Geist_400Regular",
        fontSize: 12,
        lineHeight: 17,
        maxWidth: LABEL.width,
        overflow: "hidden",
        paddingHorizontal: 4,
      }}
    >
      {text}
    </Text>
  </Pressable>
);
