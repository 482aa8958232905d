/*
 * Lets the user set the skin, transparency, blur and text colour of chat bubbles, with a preview
 * at the top. A picked skin goes to the app store, while the other changes go through `change`
 * into a draft. The controls and the preview both read that draft, so they show the same values.
 * Finer controls, such as the blur strength or the colour table, are drawn only while the choice
 * they belong to is active.
 */
import { LinearGradient } from "expo-linear-gradient";
import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import {
  BubbleSurface,
  chatBubbleSkinStyle,
  MessageMarkdown,
  useBubblePreferences,
  type BubblePreferences,
} from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { useAppStore } from "@/session/store";
import { bubbleTextPalette, useTheme } from "@/slots/theme";
import { AppearanceSlider, ProductHeader, ProductPage, ProductText, ScrollArea, useGoBack } from "@/ui/kit";
import { ChatBubbleSkinCards } from "./ChatBubbleSkinCards";
import { useBubblePreferencesDraft } from "./useBubblePreferencesDraft";

/** How chat bubbles look. Their skin is stored in the account, everything else only on this device. */
export function BubbleBackgroundPage() {
  const { t } = useTranslation();
  const goBack = useGoBack("/settings");
  const skin = useAppStore((state) => state.me?.chatBubbleSkin ?? "");
  const saving = useAppStore((state) => state.chatBubbleSkinSaving);
  // Only the readiness is taken from here. The values on the page come from the draft below.
  const { ready } = useBubblePreferences();
  const { preferences, change } = useBubblePreferencesDraft();
  // `transparency` is null for the default and otherwise a fraction, such as 0.4. It is not a
  // percentage.
  const { blur, blurIntensity, transparency, text, customTextColor } = preferences;
  // Locks the skins, the choices and the colour table. The sliders look at `ready` alone, so they
  // stay usable while a skin is being saved.
  const disabled = saving || !ready;

  // Draws one option of a radio group. It is called as a plain function and not used as a
  // component: a component defined in here would be a new type on each render, and React would
  // then mount the options anew. The result belongs inside Choices, which supplies the group role.
  const choice = (label: string, checked: boolean, onPress: () => void) => (
    <Pressable
      accessibilityRole="radio"
      aria-checked={checked}
      disabled={disabled}
      onPress={onPress}
      className={`min-h-11 flex-1 items-center justify-center rounded-[14px] border px-1 active:opacity-75 ${checked ? "border-ostrel-accent-solid bg-ostrel-accent-soft" : "border-ostrel-border bg-ostrel-soft"}`}
    >
      <ProductText tone={checked ? "accent" : "secondary"} className="text-center" style={{ fontSize: 14 }}>
        {label}
      </ProductText>
    </Pressable>
  );
  // Transparency is stored as a fraction but shown in percent. Choosing custom keeps an existing
  // value or starts at 0.4, which the slider shows as 40. One step up reports 45 and stores 0.45.
  // The rounding is needed because 0.55 * 100 yields 55.00000000000001. Choosing the default
  // writes null over the custom value, so custom then starts at 0.4 again. Switching blur off
  // sends `blur` alone and leaves `blurIntensity` out of the change.
  return (
    <ProductPage>
      <ProductHeader title={t("bubbleAppearance.title")} onBack={goBack} />
      <ScrollArea contentContainerClassName="w-full max-w-[520px] gap-7 self-center px-5 pb-12 pt-2">
        <Preview skin={skin} preferences={preferences} />
        <Section title={t("bubbleAppearance.style")}>
          <ChatBubbleSkinCards
            selected={skin}
            disabled={disabled}
            onSelect={(id) => void useAppStore.getState().updateChatBubbleSkin(id)}
          />
        </Section>
        <Section title={t("bubbleAppearance.transparency")}>
          <Choices>
            {choice(t("bubbleAppearance.transparencyDefault"), transparency === null, () =>
              change({ transparency: null }),
            )}
            {choice(t("bubbleAppearance.transparencyCustom"), transparency !== null, () =>
              change({ transparency: transparency ?? 0.4 }),
            )}
          </Choices>
          {transparency !== null && (
            <AppearanceSlider
              label={t("bubbleAppearance.transparency")}
              // In percent: Android fails on a slider's value that isn't a whole number.
              value={Math.round(transparency * 100)}
              max={90}
              step={5}
              disabled={!ready}
              onChange={(percent) => change({ transparency: percent / 100 })}
            />
          )}
        </Section>
        <Section title={t("bubbleAppearance.blur")} hint={t("bubbleAppearance.blurDescription")}>
          <Choices>
            {choice(t("bubbleAppearance.blurOff"), !blur, () => change({ blur: false }))}
            {choice(t("bubbleAppearance.blurOn"), blur, () => change({ blur: true }))}
          </Choices>
          {blur && (
            <AppearanceSlider
              label={t("bubbleAppearance.blurStrength")}
              value={blurIntensity}
              max={100}
              step={5}
              disabled={!ready}
              onChange={(value) => change({ blurIntensity: value })}
            />
          )}
        </Section>
        <Section title={t("bubbleAppearance.text")}>
          <Choices>
            {choice(t("bubbleAppearance.textTheme"), text === "theme", () => change({ text: "theme" }))}
            {choice(t("bubbleAppearance.textDark"), text === "dark", () => change({ text: "dark" }))}
            {choice(t("bubbleAppearance.textLight"), text === "light", () => change({ text: "light" }))}
            {choice(t("bubbleAppearance.textCustom"), text === "custom", () => change({ text: "custom" }))}
          </Choices>
          {text === "custom" && (
            <ColorTable
              selected={customTextColor}
              disabled={disabled}
              onSelect={(color) => change({ customTextColor: color })}
            />
          )}
        </Section>
      </ScrollArea>
    </ProductPage>
  );
}

/** The same page under the address that leads to the bubble skins. */
export const ChatBubbleSkinPage = BubbleBackgroundPage;

/**
 * The role tells assistive technology that the radios inside form one set. Each option has
 * `flex-1`, so they share the width of the row equally.
 */
const Choices = ({ children }: { children: ReactNode }) => (
  <View role="radiogroup" className="flex-row gap-2">
    {children}
  </View>
);

/**
 * The hint comes after the controls. Without one nothing is rendered there, so the section ends
 * without an extra gap.
 */
function Section({ title, hint, children }: { title: string; hint?: string; children: ReactNode }) {
  return (
    <View className="gap-2.5">
      <ProductText role="label" accessibilityRole="header">
        {title}
      </ProductText>
      {children}
      {hint && (
        <ProductText role="caption" tone="muted">
          {hint}
        </ProductText>
      )}
    </View>
  );
}

/** Two messages over a colourful background, which shows how transparent the bubbles are. */
function Preview({ skin, preferences }: { skin: string; preferences: BubblePreferences }) {
  // The preview gets the skin and the preferences separately, because they are kept in different
  // places. Each bubble takes its colours from the skin style and the other settings from
  // `preferences`.
  const { t } = useTranslation();
  const { colors } = useTheme();
  // The border colours of three skins make up the gradient, so the background changes with the
  // theme. It is rendered before the bubbles and pinned to all four edges, which puts it behind
  // them without taking up space.
  const { sage, mist, paper } = colors.bubbleSkins;
  // The order of the style keys matters, as a later key replaces an earlier one of the same name.
  // In the first bubble the skin comes last and may replace any key before it. In the second it
  // may replace the radius of 16 and the raised surface colour, but a `padding` from the skin
  // gives way to the 12 after it. If no skin is set, the second bubble keeps its plain look.
  return (
    <View className="overflow-hidden rounded-[22px] p-4">
      <LinearGradient
        colors={[mist.border, paper.border, sage.border]}
        end={{ x: 1, y: 1 }}
        style={{ position: "absolute", top: 0, right: 0, bottom: 0, left: 0 }}
      />
      <View className="gap-3">
        <BubbleSurface
          preview
          preferences={preferences}
          style={{
            alignSelf: "flex-end",
            maxWidth: "86%",
            paddingHorizontal: 14,
            paddingVertical: 11,
            ...chatBubbleSkinStyle(skin, colors),
          }}
        >
          <MessageMarkdown text={t("bubbleAppearance.previewUser")} trimTrailingParagraphSpacing />
        </BubbleSurface>
        <BubbleSurface
          preview
          preferences={preferences}
          style={{
            alignSelf: "flex-start",
            maxWidth: "86%",
            borderRadius: 16,
            backgroundColor: colors.surfaceRaised,
            ...(skin && chatBubbleSkinStyle(skin, colors, undefined, "assistant")),
            padding: 12,
          }}
        >
          <MessageMarkdown text={t("bubbleAppearance.previewBeing")} trimTrailingParagraphSpacing />
        </BubbleSurface>
      </View>
    </View>
  );
}

/**
 * `selected` is compared with the palette as text. The same colour in another spelling, such as
 * other letter case, would leave every cell unmarked.
 */
type ColorTableProps = { selected: string; disabled: boolean; onSelect: (color: string) => void };

/**
 * Lays out the palette row by row. The first colour of a row is also its key, so no two rows may
 * begin with the same colour, and no colour may occur twice within a row. The ring is present on
 * unselected colours too, but transparent, so the disc inside keeps its size when the selection
 * moves. Screen readers get the raw colour value as the label.
 */
const ColorTable = ({ selected, disabled, onSelect }: ColorTableProps) => (
  <View role="radiogroup" className="gap-1">
    {bubbleTextPalette.map((row) => (
      <View key={row[0]} className="flex-row">
        {row.map((color) => (
          <Pressable
            key={color}
            accessibilityRole="radio"
            accessibilityLabel={color}
            aria-checked={color === selected}
            disabled={disabled}
            onPress={() => onSelect(color)}
            className="h-10 flex-1 items-center justify-center active:opacity-65"
          >
            <View
              className={`size-8 rounded-full border-2 p-0.5 ${color === selected ? "border-ostrel-accent-solid" : "border-transparent"}`}
            >
              <View className="flex-1 rounded-full border border-ostrel-border" style={{ backgroundColor: color }} />
            </View>
          </Pressable>
        ))}
      </View>
    ))}
  </View>
);
