/*
 * Draws the brand's screen as a scrolling column: logo, title and subtitle in one centred group,
 * and the caller's children pushed towards the lower end. The layout holds no motion itself. A
 * caller that animates it passes a component for `Part` and styles in `moving`; without them the
 * same tree stands still in plain views. Texts come from the translations, and system fonts stand
 * in for the brand's faces while `fontsReady` is false.
 */
import type { ComponentType, ReactNode } from "react";
import { View, type ViewProps } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { ScrollArea, Text } from "../kit";
import { brandNameFonts, useBrandFonts } from "./brandFonts";

type PreludeLayoutProps = {
  logo: ReactNode;
  /** What stands below the brand. */
  children?: ReactNode;
  /** False while the brand's fonts can't be used yet. */
  fontsReady?: boolean;
  /** The component around each part that may move. `moving` has the styles that move them. */
  Part?: ComponentType<ViewProps>;
  /**
   * A name left out gives its part no extra style. The styles of "whole" come after the background
   * and flex of the outer part, so they win where both set the same property.
   */
  moving?: Partial<Record<"whole" | "logo" | "title" | "subtitle", object>>;
};

/** Where everything stands on the brand's screen. */
export function PreludeLayout({ logo, children, fontsReady = true, Part = View, moving = {} }: PreludeLayoutProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  // Only the subtitle follows the language here. The title takes `brandNameFonts.upright`
  // directly, so it keeps its Latin face in Chinese too.
  const { serifItalic } = useBrandFonts();
  return (
    <Part style={[{ flex: 1, backgroundColor: colors.surface }, moving.whole]}>
      <ScrollArea
        contentContainerStyle={{
          flexGrow: 1,
          alignItems: "center",
          justifyContent: "space-between",
          gap: 40,
          paddingTop: 218,
          paddingBottom: 98,
          paddingHorizontal: 20,
        }}
      >
        <View className="items-center">
          <Part accessible accessibilityRole="image" accessibilityLabel={t("common.brand")} style={moving.logo}>
            {logo}
          </Part>
          <Part style={moving.title}>
            <Text
              accessibilityRole="header"
              className="mt-10 text-center text-[34px]/[42px] text-ostrel-ink"
              style={fontsReady ? { fontFamily: brandNameFonts.upright } : { fontWeight: "600" }}
            >
              {t("onboarding.brandPreludeTitle")}
            </Text>
          </Part>
          <Part style={moving.subtitle}>
            <Text
              className="mt-3.5 text-center text-[17px]/[26px] text-ostrel-secondary"
              style={fontsReady ? { fontFamily: serifItalic } : { fontStyle: "italic" }}
            >
              {t("onboarding.brandPreludeSubtitle")}
            </Text>
          </Part>
        </View>
        {children}
      </ScrollArea>
    </Part>
  );
}
