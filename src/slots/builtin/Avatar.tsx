import { Image, View } from "react-native";
import { fonts, Text } from "./appearance";
import type { SlotProps } from "./types";

export function Avatar(ui: SlotProps<"Avatar">) {
  const { size } = ui;
  // Two Chinese characters as large as a single letter would reach from rim to rim.
  const fontSize = Math.max(10, size * (ui.label.length > 1 ? 0.3 : 0.42));
  return (
    <View style={{ width: size, height: size }}>
      <View
        style={{
          width: size,
          height: size,
          borderRadius: ui.radius,
          overflow: "hidden",
          alignItems: "center",
          justifyContent: "center",
          backgroundColor: ui.fill,
        }}
      >
        {ui.source ? (
          <Image
            // The image component keeps the list that it is given, and the caller's may be frozen.
            source={Array.isArray(ui.source) ? [...ui.source] : ui.source}
            resizeMode="cover"
            style={{ width: size, height: size }}
          />
        ) : ui.fallback === "brand" ? (
          // The heart is widest at its top: the rounder the tile, the lower it has to sit to stay whole.
          <View style={{ top: ui.radius * 0.12 }}>
            <ui.BrandLogo size={size * 0.92} stroke={ui.foreground} />
          </View>
        ) : (
          <Text
            allowFontScaling={false}
            numberOfLines={1}
            style={{
              color: ui.foreground,
              fontFamily: fonts.semibold,
              fontSize,
              lineHeight: fontSize * 1.2,
              includeFontPadding: false,
            }}
          >
            {ui.label}
          </Text>
        )}
      </View>
      {ui.frameSource ? (
        <Image
          source={Array.isArray(ui.frameSource) ? [...ui.frameSource] : ui.frameSource}
          resizeMode="contain"
          fadeDuration={0}
          style={{
            position: "absolute",
            top: size * -0.08,
            left: size * -0.08,
            width: size * 1.16,
            height: size * 1.16,
            pointerEvents: "none",
          }}
        />
      ) : null}
    </View>
  );
}
