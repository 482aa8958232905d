/*
 * Draws controls whose values, flags and callbacks all come in as props. None of them keeps state,
 * so a lasting change shows only after the caller passes new props. The composer frame and the
 * navigation bar are built from the small buttons defined here. Where a component reads
 * `ui.appearance` for radii and text styles, `defaultAppearance` fills in when there is none.
 * Nested choices of colour run in order of priority, and the first match decides, so the place of
 * a new case matters.
 */
import type { ReactNode } from "react";
import { ActivityIndicator, Pressable, View, type Insets, type ViewStyle } from "react-native";
import { defaultAppearance, fonts, shadowStyle, smallPrintOpacity, Text } from "./appearance";
import type {
  ComposerPresentationData,
  ComposerSubmit,
  IconComponent,
  PresentationAction,
  PresentationColors,
  PresentationEnvironment,
  SlotProps,
} from "./types";

// This file holds the slots of product pages, and parts that several slots share. It may import only the types and the
// appearance; the phone's slots may import only these files and Bubble. Skins made before a slot existed get copies of
// exactly these files.

/** A round button that holds one icon. */
export function IconButton(props: {
  ui: Pick<PresentationEnvironment, "colors" | "colorScheme">;
  /**
   * Its label is what screen readers speak, since an icon has no text to read.
   */
  action: PresentationAction;
  Icon: IconComponent;
  icon: string;
  /**
   * Width and height. Half of it is the corner radius, so 44 gives a circle with a radius of 22.
   */
  size: number;
  iconSize: number;
  color: string;
  /**
   * The background at rest. The hover colour replaces it during a press; without it, the resting
   * button is transparent.
   */
  fill?: string;
  raised?: boolean;
  /**
   * Widens the touch area without moving the layout: 6 points above and below let a button of 40
   * react over a height of 52.
   */
  hitSlop?: Insets;
  children?: ReactNode;
}) {
  const { size } = props;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={props.action.label}
      disabled={props.action.disabled}
      onPress={props.action.onPress}
      hitSlop={props.hitSlop}
      style={({ pressed }) => ({
        width: size,
        height: size,
        borderRadius: size / 2,
        alignItems: "center",
        justifyContent: "center",
        backgroundColor: pressed ? props.ui.colors.hover : props.fill,
        boxShadow: props.raised ? shadowStyle(props.ui, "card") : undefined,
        opacity: props.action.disabled ? 0.5 : 1,
      })}
    >
      <props.Icon name={props.icon} size={props.iconSize} color={props.color} />
      {props.children}
    </Pressable>
  );
}

/** The avatar or the name in a conversation's header: a button if it has an action. */
function IdentityPart(props: {
  action?: PresentationAction;
  /** Who it is, for screen readers: they read the label in place of what is drawn. */
  name?: string;
  /**
   * Neighbouring parts should extend it away from each other, or their touch areas overlap.
   */
  hitSlop: Insets;
  style?: ViewStyle;
  children?: ReactNode;
}) {
  const { action } = props;
  // Without an action, `style` and `hitSlop` are dropped together with the button. Layout that
  // must hold in both cases belongs on the children, as `flexShrink` does on the column with the
  // model's name.
  if (!action) return props.children;
  // The name is passed as value text because the label hides it from screen readers. If both are
  // the same, it is left out, so that it isn't read twice.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={action.label}
      aria-valuetext={action.label === props.name ? undefined : props.name}
      disabled={action.disabled}
      onPress={action.onPress}
      hitSlop={props.hitSlop}
      style={({ pressed }) => [props.style, { opacity: pressed ? 0.65 : 1 }]}
    >
      {props.children}
    </Pressable>
  );
}

/** Who the conversation is with, in the middle of its header. */
export function HeaderIdentity(props: {
  /**
   * `back` is left out because this part draws no back button.
   */
  ui: Omit<SlotProps<"PhoneConversationHeader">, "back">;
  titleFont: string;
  labelFont: string;
  /** Stands before the model's name. */
  memory?: ReactNode;
  /** The surface on which avatar, name and model lie together. */
  surface?: ViewStyle;
}) {
  const { ui, labelFont } = props;
  const { colors } = ui;
  const row: ViewStyle = { flexDirection: "row", alignItems: "center", flexShrink: 1, gap: 8 };
  // There are two layouts. With `staticIdentity` or `identityContent`, nothing here can be
  // pressed, and `memory`, `surface` and the model's name aren't used; `identityContent` replaces
  // both avatar and name. Otherwise the avatar and the name are two separate targets within 210
  // points. Their hit slops reach outward, 14 to the left and 14 to the right, and not towards
  // each other. The chevron is drawn only if there is a model action to open.
  return (
    <View
      style={{ flex: 1, flexDirection: "row", alignItems: "center", justifyContent: "center", paddingHorizontal: 8 }}
    >
      {ui.staticIdentity || ui.identityContent ? (
        <View style={row}>
          {ui.identityContent ? null : ui.avatar}
          {ui.identityContent ?? (
            <Text
              numberOfLines={1}
              style={{ flexShrink: 1, color: colors.ink, fontFamily: props.titleFont, fontSize: 15, lineHeight: 20 }}
            >
              {ui.name}
            </Text>
          )}
        </View>
      ) : (
        <View style={[row, { maxWidth: 210 }, props.surface]}>
          <IdentityPart action={ui.avatarAction} name={ui.name} hitSlop={{ top: 7, bottom: 7, left: 14 }}>
            {ui.avatar}
          </IdentityPart>
          <IdentityPart
            action={ui.modelAction}
            hitSlop={{ top: 7, bottom: 7, right: 14 }}
            style={{ flexDirection: "row", alignItems: "center", gap: 5, flexShrink: 1 }}
          >
            <View style={{ flexShrink: 1 }}>
              <Text
                numberOfLines={1}
                style={{ color: colors.ink, fontFamily: labelFont, fontSize: 13, lineHeight: 16 }}
              >
                {ui.name}
              </Text>
              {ui.modelName ? (
                <Text
                  numberOfLines={1}
                  style={{ color: colors.secondary, fontFamily: labelFont, fontSize: 10.5, lineHeight: 14 }}
                >
                  {props.memory}
                  {ui.modelName}
                </Text>
              ) : null}
            </View>
            {ui.modelAction ? <ui.Icon name="chevron-down" size={15} color={colors.muted} /> : null}
          </IdentityPart>
        </View>
      )}
    </View>
  );
}

/** How many messages wait behind an entry. */
export function UnreadCount(props: { colors: PresentationColors; fontFamily: string; count: string | number }) {
  // The minimum width and height keep a narrow count round, and a longer one stretches it into a
  // pill. Zero is drawn like any other count, so the caller has to leave the component out when
  // nothing is unread.
  return (
    <View
      style={{
        minWidth: 20,
        minHeight: 20,
        paddingHorizontal: 6,
        borderRadius: 999,
        alignItems: "center",
        justifyContent: "center",
        backgroundColor: props.colors.accentSolid,
      }}
    >
      <Text style={{ color: props.colors.onAccent, fontFamily: props.fontFamily, fontSize: 10, lineHeight: 14 }}>
        {props.count}
      </Text>
    </View>
  );
}

/** The round button of the composers: sends, stops a reply or, beside an empty draft, does what the page offers. */
function SubmitButton(props: { ui: PresentationEnvironment; submit: ComposerSubmit; Icon: IconComponent }) {
  const { ui, submit } = props;
  const { colors } = ui;
  // Decides the colours and the glow, but not whether a press is taken: that is up to
  // `submit.disabled`. The caller has to keep the two in step.
  const ready = submit.enabled && !submit.stopping;
  // `stopping` is tested first for the background and the icon, so it wins over `enabled` and
  // `emptyAction`. The height of 34 with margins of 3 makes 40, which is what the bar of
  // `ComposerFrame` leaves inside: 52 less 6 above and below. The hit slop of 9 on each side
  // brings the touch area to 52.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={submit.label}
      disabled={submit.disabled}
      onPress={submit.onPress}
      hitSlop={9}
      style={({ pressed }) => ({
        width: 34,
        height: 34,
        marginVertical: 3,
        borderRadius: 17,
        alignItems: "center",
        justifyContent: "center",
        backgroundColor: submit.stopping ? colors.ink : ready ? colors.accentSolid : colors.border,
        boxShadow: ready ? shadowStyle(ui, "accent") : undefined,
        transform: [{ scale: pressed ? 0.9 : 1 }],
      })}
    >
      {submit.stopping ? (
        // In the dark scheme the button is pale, so its icon is dark.
        <props.Icon name="square" size={14} color={ui.colorScheme === "dark" ? colors.surface : colors.onAccent} />
      ) : (
        <props.Icon
          name={submit.emptyAction ? "plus" : "arrow-up"}
          size={18}
          color={ready ? colors.onAccent : colors.muted}
        />
      )}
    </Pressable>
  );
}

/** The bar of a composer with what stands around it; the composers differ in the controls beside their input. */
export function ComposerFrame(props: {
  ui: ComposerPresentationData & PresentationEnvironment;
  /**
   * Also sets the spacing of the bar: with it, the start padding is 6 and the gap 2; without it,
   * 18 and 6, which keeps the text off the round corner. An element that renders nothing still
   * counts as present, so pass null instead.
   */
  before?: ReactNode;
  /**
   * Stands between the input and the submit button.
   */
  after?: ReactNode;
  /**
   * Stands under the bar, above `ui.belowInput`.
   */
  quote?: ReactNode;
}) {
  const { ui } = props;
  // A bar filled with `surface` or `soft` gets the raised colour instead, so that it stands out
  // from a page of that colour. The colours are compared as written, so another spelling of the
  // same colour doesn't match.
  const plainPage = ui.fill === ui.colors.surface || ui.fill === ui.colors.soft;
  // `wrapInput` receives this finished element and has to include it in what it returns, or the
  // composer has no input.
  const input = <ui.Input {...ui.inputProps} />;
  // The minimum height is the sum of the smallest parts: 12 above, 52 for the bar, a gap of 6, 16
  // for the footer and 4 below make 90. The footer keeps its line even when it has no text, so the
  // bar doesn't jump when one appears. The counter lies in the 12 points above the bar, outside
  // the layout, and its line height of 12 just fits there. As the bar grows towards `maxHeight`,
  // its controls stay at the bottom edge.
  return (
    <View style={{ minHeight: 90, gap: 6, paddingTop: 12, paddingBottom: 4, paddingHorizontal: 16 }}>
      <View
        style={{
          flexDirection: "row",
          alignItems: "flex-end",
          gap: props.before ? 2 : 6,
          minHeight: 52,
          maxHeight: ui.maxHeight,
          paddingVertical: 6,
          paddingStart: props.before ? 6 : 18,
          paddingEnd: 9,
          borderRadius: ui.cornerRadius,
          backgroundColor: plainPage ? ui.colors.surfaceRaised : ui.fill,
          boxShadow: shadowStyle(ui, "float"),
        }}
      >
        {props.before}
        <View style={{ flex: 1, height: ui.inputHeight }}>{ui.wrapInput ? ui.wrapInput(input) : input}</View>
        {props.after}
        <SubmitButton ui={ui} submit={ui.submit} Icon={ui.Icon} />
      </View>
      {props.quote}
      {ui.belowInput}
      <Text
        style={{
          minHeight: 16,
          color: ui.colors.muted,
          fontFamily: ui.appearance?.text.body.fontFamily ?? fonts.regular,
          fontSize: 11,
          lineHeight: 16,
          opacity: smallPrintOpacity,
          textAlign: "center",
        }}
      >
        {ui.footer}
      </Text>
      {ui.counter ? (
        <Text
          style={{
            position: "absolute",
            top: 0,
            right: 28,
            color: ui.counterExceeded ? ui.colors.danger : ui.colors.muted,
            fontFamily: fonts.regular,
            fontSize: 10,
            lineHeight: 12,
          }}
        >
          {ui.counter}
        </Text>
      ) : null}
    </View>
  );
}

export function Surface(ui: SlotProps<"Surface">) {
  const { radius } = ui.appearance ?? defaultAppearance;
  // A missing variant counts as a card. An outline replaces the shadow, and the soft, sheet and
  // dialog variants get none either.
  const raised = !ui.outlined && (!ui.variant || ui.variant === "card" || ui.variant === "group");
  // `selected` only changes the colour of the border, so it can't be seen unless `outlined` gives
  // the border a width. `ui.style` comes last and can replace any value here.
  return (
    <View
      style={[
        {
          borderRadius:
            ui.variant === "sheet" ? radius.sheet : ui.variant === "dialog" ? radius.dialog : radius.surface,
          backgroundColor: ui.variant === "soft" ? ui.colors.soft : ui.colors.surfaceRaised,
          borderWidth: ui.outlined ? 1 : 0,
          borderColor: ui.selected ? ui.colors.accent : ui.colors.border,
          boxShadow: raised ? shadowStyle(ui, "card") : undefined,
          padding: ui.padding ?? 0,
        },
        ui.style,
      ]}
    >
      {ui.children}
    </View>
  );
}

export function NavigationBar(ui: SlotProps<"NavigationBar">) {
  const { text } = ui.appearance ?? defaultAppearance;
  // A given height has to hold without padding. The box at the start is at least 44 high, so a
  // `barHeight` of 44 with the compact padding of 4 above and below would grow to 52.
  const fixed = ui.barHeight !== undefined;
  const frame: ViewStyle = {
    flexDirection: "row",
    alignItems: "center",
    minHeight: ui.barHeight ?? (ui.compact ? 52 : 58),
    paddingHorizontal: fixed ? 0 : ui.compact ? 4 : 12,
    paddingVertical: fixed ? 0 : ui.compact ? 4 : 8,
    borderBottomWidth: ui.divider ? 1 : 0,
    borderBottomColor: ui.colors.border,
    backgroundColor: ui.backgroundColor,
  };
  // `content` takes the place of everything inside: the back button, the title and `trailing` are
  // then ignored, while the frame with its height and divider stays.
  if (ui.content) return <View style={frame}>{ui.content}</View>;
  // Both sides are at least 44 wide even when empty, which keeps the title in the middle; a wider
  // `trailing` moves it towards the start. `leading` is preferred to `back`, and the back button
  // also needs `Icon`, or the side stays empty. In the same way, `titleContent` is preferred to
  // `title`.
  return (
    <View style={frame}>
      <View style={{ minWidth: 44, minHeight: 44 }}>
        {ui.leading ? (
          ui.leading
        ) : ui.back && ui.Icon ? (
          <IconButton
            ui={ui}
            action={ui.back}
            Icon={ui.Icon}
            icon={ui.backIcon ?? "chevron-left"}
            size={44}
            iconSize={22}
            color={ui.colors.ink}
            fill={ui.colors.surfaceRaised}
          />
        ) : null}
      </View>
      <View style={{ flex: 1, alignItems: "center", paddingHorizontal: 8 }}>
        {ui.titleContent ??
          (ui.title ? (
            <Text
              accessibilityRole="header"
              numberOfLines={2}
              style={[text.title, { color: ui.colors.ink, textAlign: "center" }]}
            >
              {ui.title}
            </Text>
          ) : null)}
      </View>
      <View style={{ minWidth: 44, alignItems: "flex-end" }}>{ui.trailing}</View>
    </View>
  );
}

export function ListRow(ui: SlotProps<"ListRow">) {
  const { text, radius, spacing } = ui.appearance ?? defaultAppearance;
  const frame: ViewStyle = {
    // Leaves room for the rounded background that a row shows while it is pressed.
    marginHorizontal: -8,
    paddingHorizontal: 8,
    borderRadius: radius.control,
    flexDirection: "row",
    alignItems: "center",
    gap: spacing.row,
    minHeight: ui.compact ? 44 : 58,
    paddingVertical: 12,
  };
  // Both forms of the row share this content. The tile needs the name in `icon` and the component
  // in `Icon`; if either is missing, `leading` stands there. The title's column keeps at least 30%
  // of the width and the value takes at most 50%, so a long value can't push the title out.
  const content = (
    <>
      {ui.icon && ui.Icon ? (
        <View
          style={{
            width: 34,
            height: 34,
            borderRadius: 12,
            alignItems: "center",
            justifyContent: "center",
            backgroundColor: ui.colors.accentSoft,
          }}
        >
          <ui.Icon name={ui.icon} size={18} color={ui.colors.accent} />
        </View>
      ) : (
        ui.leading
      )}
      <View style={{ flex: 1, minWidth: "30%" }}>
        <Text style={[text.label, { color: ui.colors.ink }]}>{ui.title}</Text>
        {ui.description ? (
          <Text numberOfLines={ui.descriptionLines} style={[text.caption, { color: ui.colors.secondary }]}>
            {ui.description}
          </Text>
        ) : null}
      </View>
      {ui.value ? (
        <Text style={[text.body, { color: ui.colors.secondary, textAlign: "right", flexShrink: 1, maxWidth: "50%" }]}>
          {ui.value}
        </Text>
      ) : null}
      {ui.trailing}
    </>
  );
  // A row without an action isn't a button, neither to touch nor to screen readers. It uses the
  // same frame, so both kinds line up in a list.
  if (!ui.action) return <View style={frame}>{content}</View>;
  // No role is set here, so it has to come with `ui.action`. A `style` in the action would have no
  // effect, because the one below follows the spread.
  return (
    <Pressable
      {...ui.action}
      // Screen readers read the label in place of the texts inside, so the value is passed separately.
      aria-valuetext={ui.action.accessibilityLabel && ui.value}
      style={({ pressed }) => [
        frame,
        { backgroundColor: pressed && !ui.action?.disabled ? ui.colors.hover : undefined },
      ]}
    >
      {content}
    </Pressable>
  );
}

export function Button(ui: SlotProps<"Button">) {
  const { text, radius } = ui.appearance ?? defaultAppearance;
  // Marks the variants with a strong background, whose text needs a contrasting colour. `primary`
  // is narrower and is used for the glow, which a danger button doesn't get.
  const filled = !ui.variant || ui.variant === "primary" || ui.variant === "danger";
  const primary = !ui.variant || ui.variant === "primary";
  const inert = Boolean(ui.action.disabled || ui.busy);
  // A busy button takes no presses either, but it keeps its full colours. That holds even if it is
  // disabled at the same time.
  const dimmed = inert && !ui.busy;
  // Ghost comes first, so it has no background even when disabled. Dimming comes next and hides
  // the variant: a disabled danger button is `soft`, not red. `accent` is reached last, so it has
  // no effect on primary or danger buttons.
  const fill =
    ui.variant === "ghost"
      ? undefined
      : dimmed
        ? ui.colors.soft
        : ui.variant === "danger"
          ? ui.colors.danger
          : ui.variant === "danger-soft"
            ? ui.colors.dangerSoft
            : filled
              ? ui.colors.accentSolid
              : ui.accent
                ? ui.colors.accentSoft
                : ui.colors.surfaceRaised;
  // Has to stay in step with `fill`, or the text may land on a background it can't be read on.
  // Ghost has no case of its own: it gets the accent colour with `accent`, ink without it, and the
  // muted colour when dimmed.
  const foreground = dimmed
    ? ui.colors.muted
    : filled
      ? // White can't be read on the pale red of the dark scheme.
        ui.variant === "danger" && ui.colorScheme === "dark"
        ? ui.colors.surface
        : ui.colors.onAccent
      : ui.variant === "danger-soft"
        ? ui.colors.danger
        : ui.accent
          ? ui.colors.accent
          : ui.colors.ink;
  // `disabled` stands after the spread on purpose: a busy button must refuse presses even when its
  // action isn't disabled. The spinner takes the place of the icon. Children replace the label and
  // have to choose their own colour, since `foreground` isn't passed to them. The button is a pill
  // unless `pill` is exactly false, so leaving it out keeps the round ends.
  return (
    <Pressable
      {...ui.action}
      accessibilityRole={ui.action.accessibilityRole ?? "button"}
      aria-busy={Boolean(ui.busy)}
      disabled={inert}
      style={({ pressed }) => ({
        flexDirection: "row",
        alignItems: "center",
        justifyContent: "center",
        gap: 8,
        minHeight: ui.compact ? 44 : 50,
        paddingHorizontal: ui.compact ? 16 : 20,
        paddingVertical: ui.compact ? 8 : 12,
        borderRadius: ui.pill === false ? radius.control : 999,
        backgroundColor: fill,
        boxShadow: primary && !inert ? shadowStyle(ui, "accent") : undefined,
        opacity: pressed && !inert ? 0.82 : 1,
        transform: [{ scale: pressed && !inert ? 0.985 : 1 }],
      })}
    >
      {ui.busy ? (
        <ActivityIndicator size="small" color={foreground} />
      ) : ui.icon && ui.Icon ? (
        <ui.Icon name={ui.icon} size={18} color={foreground} />
      ) : null}
      {ui.children ?? (
        <Text style={[text.label, { color: foreground, textAlign: "center", flexShrink: 1 }]}>{ui.label}</Text>
      )}
    </Pressable>
  );
}

export function Field(ui: SlotProps<"Field">) {
  const { text, radius } = ui.appearance ?? defaultAppearance;
  // The caller draws the input: `ui.control` is called during each render with the style and
  // colours to use. Its text has no padding because the frame already adds 12. `disabled` changes
  // only the colours here, so the control has to refuse input itself. An error wins over the focus
  // colour of the border and takes the place of the hint.
  return (
    <View style={{ gap: 8 }}>
      {ui.label ? <Text style={[text.label, { color: ui.colors.ink }]}>{ui.label}</Text> : null}
      <View
        style={{
          borderRadius: radius.control,
          borderWidth: 1,
          borderColor: ui.error ? ui.colors.danger : ui.focused ? ui.colors.secondary : ui.colors.border,
          backgroundColor: ui.disabled ? ui.colors.soft : ui.colors.surfaceRaised,
          padding: 12,
        }}
      >
        {ui.control({
          style: { ...text.body, color: ui.disabled ? ui.colors.muted : ui.colors.ink, padding: 0 },
          placeholderTextColor: ui.colors.muted,
          selectionColor: ui.colors.selection,
          cursorColor: ui.colors.accent,
        })}
      </View>
      {ui.error ? (
        <Text
          accessibilityRole="alert"
          accessibilityLiveRegion="polite"
          style={[text.caption, { color: ui.colors.danger }]}
        >
          {ui.error}
        </Text>
      ) : ui.hint ? (
        <Text style={[text.caption, { color: ui.colors.muted }]}>{ui.hint}</Text>
      ) : null}
    </View>
  );
}

export function Option(ui: SlotProps<"Option">) {
  const { text, radius } = ui.appearance ?? defaultAppearance;
  const segment = ui.variant === "segment";
  const chip = ui.variant === "chip";
  // Used for the button and for the tint that a selected segment lays over itself, so that both
  // have the same corners.
  const corners = chip ? 999 : radius.control;
  // An unselected segment keeps a transparent border of 1.5, so its content doesn't move when it
  // is selected. A selected chip has a border in the colour of its background, which makes the
  // border disappear.
  const outline = segment
    ? ui.selected
      ? ui.colors.accent
      : "transparent"
    : ui.selected
      ? chip
        ? ui.colors.accentSoft
        : ui.colors.accent
      : ui.colors.border;
  const color = ui.selected ? ui.colors.accent : ui.colors.secondary;
  // `multiple` only chooses the default role, checkbox or radio; which options are selected is up
  // to the caller. Children replace the label and also remove the segment's tint and check mark,
  // so they are left with the border and background to show the selection. The check mark is
  // hidden from screen readers, which get the state from the aria props.
  return (
    <Pressable
      {...ui.action}
      accessibilityLabel={ui.action.accessibilityLabel || ui.label || undefined}
      accessibilityRole={ui.action.accessibilityRole ?? (ui.multiple ? "checkbox" : "radio")}
      aria-checked={Boolean(ui.selected)}
      aria-selected={Boolean(ui.selected)}
      style={({ pressed }) => [
        {
          minHeight: 44,
          justifyContent: "center",
          paddingHorizontal: chip ? 16 : segment ? 6 : 12,
          paddingVertical: 8,
          borderRadius: corners,
          borderWidth: segment ? 1.5 : 1,
          borderColor: outline,
          backgroundColor: ui.selected ? ui.colors.accentSoft : undefined,
          opacity: ui.action.disabled ? 0.5 : pressed ? 0.65 : 1,
        },
        ui.style,
      ]}
    >
      {segment && ui.selected && !ui.children ? (
        <View
          style={{
            position: "absolute",
            top: 0,
            right: 0,
            bottom: 0,
            left: 0,
            borderRadius: corners,
            backgroundColor: ui.colors.accent,
            opacity: 0.1,
            pointerEvents: "none",
          }}
        />
      ) : null}
      {ui.children ?? (
        // With large fonts the mark stands above the label.
        <View
          style={{
            flexDirection: "row",
            flexWrap: "wrap",
            alignItems: "center",
            justifyContent: "center",
            columnGap: 6,
          }}
        >
          {segment && ui.selected ? (
            <Text aria-hidden style={[text.label, { color: ui.colors.accent }]}>
              ✓
            </Text>
          ) : null}
          <Text style={[text.label, { color, flexShrink: 1, textAlign: segment ? "center" : undefined }]}>
            {ui.label}
          </Text>
        </View>
      )}
    </Pressable>
  );
}

export function Switch(ui: SlotProps<"Switch">) {
  // A press reports the opposite of the current `value`, and the knob moves once the caller passes
  // that value back; if the caller doesn't, the switch stays as it was. The track is 44 wide with
  // a padding of 3, so the knob of 20 starts at 3 when off and at 21 when on. The pressable box is
  // 44 high although the track is only 26.
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={ui.label}
      aria-checked={ui.value}
      disabled={ui.disabled}
      onPress={() => ui.onValueChange(!ui.value)}
      style={({ pressed }) => ({
        minWidth: 44,
        minHeight: 44,
        alignItems: "center",
        justifyContent: "center",
        opacity: ui.disabled ? 0.5 : pressed ? 0.65 : 1,
      })}
    >
      <View
        style={{
          width: 44,
          height: 26,
          borderRadius: 13,
          padding: 3,
          alignItems: ui.value ? "flex-end" : "flex-start",
          backgroundColor: ui.value ? ui.colors.accentSolid : ui.colors.border,
        }}
      >
        <View
          style={{
            width: 20,
            height: 20,
            borderRadius: 10,
            backgroundColor: ui.colors.onAccent,
            boxShadow: shadowStyle(ui, "knob"),
          }}
        />
      </View>
    </Pressable>
  );
}
