import Ionicons from "@expo/vector-icons/Ionicons";
import { useState, type ComponentProps } from "react";
import { ScrollView, useWindowDimensions, View } from "react-native";
import Animated, { FadeInDown } from "react-native-reanimated";
import { useTranslation } from "@/core/i18n";
import { Presentation, type IconComponent } from "@/slots/seam";

export type PhonePanelAction = {
  key: string;
  label: string;
  /** A name of the outline icons. */
  icon: string;
  disabled?: boolean;
  onPress: () => void;
};

const COLUMNS = 4;
const ROWS = 2;
const PER_PAGE = COLUMNS * ROWS;
const TILE = 64;

const OutlineIcon: IconComponent = ({ name, ...icon }) => {
  const isOutline = name.endsWith("-outline");
  const glyph = (isOutline ? name : `${name}-outline`) as ComponentProps<typeof Ionicons>["name"];
  return <Ionicons aria-hidden name={glyph} {...icon} />;
};

const chunks = <Item,>(items: readonly Item[], size: number): Item[][] =>
  Array.from({ length: Math.ceil(items.length / size) }, (_, index) => items.slice(index * size, (index + 1) * size));

type PhoneActionPanelProps = { actions: readonly PhonePanelAction[]; disabled: boolean; animate?: boolean };

/** Whatever a conversation offers besides text, in pages of two rows. */
export function PhoneActionPanel({ actions, disabled, animate = true }: PhoneActionPanelProps) {
  const { t } = useTranslation();
  // The panel is as wide as the window, unless a skin makes it narrower.
  const [width, setWidth] = useState(useWindowDimensions().width);
  // Another width or number of actions begins at the first page again.
  const layout = `${width} ${actions.length}`;
  const [scrolled, setScrolled] = useState({ layout, page: 0 });
  const current = scrolled.layout === layout ? scrolled.page : 0;
  const pages = chunks(actions, PER_PAGE);

  const content = (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <ScrollView
        key={layout}
        horizontal
        pagingEnabled
        bounces={false}
        showsHorizontalScrollIndicator={false}
        scrollEnabled={pages.length > 1}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => {
          const page = width > 0 ? Math.round(nativeEvent.contentOffset.x / width) : 0;
          if (page !== current) setScrolled({ layout, page });
        }}
      >
        {pages.map((page, index) => (
          <View key={index} style={{ width: width || undefined, paddingHorizontal: 8, gap: 24 }}>
            {chunks(page, COLUMNS).map((row) => (
              <View key={row[0]!.key} style={{ flexDirection: "row" }}>
                {row.map((action) => (
                  <View key={action.key} style={{ width: "25%" }}>
                    <Presentation
                      name="PhonePanelItem"
                      data={{
                        sticker: false,
                        size: TILE,
                        label: action.label,
                        icon: action.icon,
                        open: {
                          label: action.label,
                          disabled: disabled || action.disabled,
                          onPress: action.onPress,
                        },
                        Icon: OutlineIcon,
                      }}
                    />
                  </View>
                ))}
              </View>
            ))}
          </View>
        ))}
      </ScrollView>
    </View>
  );
  return (
    <Animated.View entering={animate ? FadeInDown.duration(180) : undefined}>
      <Presentation
        name="PhonePanel"
        data={{
          kind: "actions",
          pagination: pages.map((_, index) => index === current),
          pageLabel: t("phone.actionPage", { current: current + 1, total: pages.length }),
          content,
        }}
      />
    </Animated.View>
  );
}
