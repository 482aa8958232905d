/*
 * Draws one of three decorative pictures on a shared canvas of 240 by 156 units, which scales with
 * the requested width. The colours come from the theme, so a picture follows the scheme of the
 * scope around it. Screen readers skip the whole frame. SVG paints in document order, so in each
 * picture the later shapes cover the earlier ones.
 */
import { useId } from "react";
import { StyleSheet, View } from "react-native";
import { Circle, Defs, Ellipse, G, Line, LinearGradient, Path, Rect, Stop, Svg } from "react-native-svg";
import { OstrelLogo, useTheme } from "@/slots/theme";

type Kind = "chat" | "time" | "document";

/** A small picture for pages that have nothing to show yet. */
export function BeingWelcomeArt({ kind, width = 200 }: { kind: Kind; width?: number }) {
  // Each kind needs an entry here. `Document` is the component below, not the browser's global of
  // that name.
  const Picture = { chat: Chat, time: Time, document: Document }[kind];
  // The factor 0.65 is 156 / 240, so the canvas fills the frame without margins. The logo is a
  // view laid over the SVG and placed in shares of the width: at 200 it is 44 wide at 108, 46, so
  // its centre is at about 156, 82 on the canvas, the middle of the front bubble.
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[styles.picture, { width, height: width * 0.65 }]}
    >
      <Svg width="100%" height="100%" viewBox="0 0 240 156">
        <Picture />
        {kind !== "time" && <Sparkles />}
      </Svg>
      {kind === "chat" && (
        <View style={{ position: "absolute", left: width * 0.54, top: width * 0.23 }}>
          <OstrelLogo size={width * 0.22} />
        </View>
      )}
    </View>
  );
}

function Chat() {
  const { accent, accentSoft, surfaceRaised, border } = useTheme().colors;
  // In the browser, ids belong to the whole page. With a fixed one, two pictures in different
  // schemes could both be filled from the first one's gradient.
  const gradient = useId();
  // Both bubbles share this. The gradient's 0 to 1 refers to the box of the shape it fills, so it
  // runs from corner to corner in each of them.
  const bubble = { fill: `url(#${gradient})`, stroke: border, strokeWidth: 1.2 };
  return (
    <>
      <Defs>
        <LinearGradient id={gradient} x1="0" y1="0" x2="1" y2="1">
          <Stop offset="0" stopColor={surfaceRaised} />
          <Stop offset="1" stopColor={accentSoft} />
        </LinearGradient>
      </Defs>
      <Ellipse cx={122} cy={146} rx={66} ry={5} fill={border} opacity={0.5} />
      <Ellipse
        cx={120}
        cy={78}
        rx={106}
        ry={40}
        fill="none"
        stroke={accent}
        strokeWidth={1}
        opacity={0.4}
        transform="rotate(-19 120 78)"
      />
      <Path
        d="M62 26H116A20 20 0 0 1 136 46V62A20 20 0 0 1 116 82H76L60 94V82A20 20 0 0 1 42 62V46A20 20 0 0 1 62 26Z"
        {...bubble}
      />
      {[58, 74, 90].map((x) => (
        <Circle key={x} cx={x} cy={54} r={4.2} fill={accent} />
      ))}
      <Path
        d="M128 40H188A22 22 0 0 1 210 62V102A22 22 0 0 1 190 124V137L172 124H128A22 22 0 0 1 106 102V62A22 22 0 0 1 128 40Z"
        {...bubble}
      />
    </>
  );
}

/**
 * Evenly spaced angles from 0, without 360, which would draw the first line twice: 8 gives 0, 45,
 * 90 and so on up to 315.
 */
const degrees = (count: number) => Array.from({ length: count }, (_, index) => (index * 360) / count);

/**
 * Rays and hour marks are each drawn once at the top and turned around their centre, 44, 44 for
 * the sun and 120, 72 for the clock; moving a circle means changing its rotations too. Marks at
 * multiples of 90 degrees are longer and stronger. The hands show four o'clock: one points
 * straight up, the shorter one 16 right and 9 down.
 */
function Time() {
  const { accent, accentSoft, surfaceRaised, border } = useTheme().colors;
  // Leaves out the width, which differs from line to line.
  const line = { stroke: accent, strokeLinecap: "round", strokeLinejoin: "round" } as const;
  return (
    <>
      <G>
        <Circle cx={44} cy={44} r={17} fill={accent} opacity={0.2} />
        {degrees(8).map((angle) => (
          <Line
            key={angle}
            x1={44}
            y1={20}
            x2={44}
            y2={14}
            strokeWidth={3.4}
            opacity={0.25}
            transform={`rotate(${angle} 44 44)`}
            {...line}
          />
        ))}
      </G>
      <Circle cx={120} cy={72} r={46} fill={surfaceRaised} stroke={accent} strokeWidth={3} />
      {degrees(12).map((angle) => (
        <Line
          key={angle}
          x1={120}
          y1={34}
          x2={120}
          y2={angle % 90 === 0 ? 40 : 37}
          strokeWidth={angle % 90 === 0 ? 2.4 : 1.6}
          opacity={angle % 90 === 0 ? 1 : 0.45}
          transform={`rotate(${angle} 120 72)`}
          {...line}
        />
      ))}
      <Path d="M120 72V49M120 72L136 81" fill="none" strokeWidth={3.4} {...line} />
      <Circle cx={120} cy={72} r={3.6} fill={accent} />
      <Path
        d="M184 24H208A14 14 0 0 1 222 38V46A14 14 0 0 1 208 60H190L179 69V59.2A14 14 0 0 1 170 46V38A14 14 0 0 1 184 24Z"
        fill={accentSoft}
        stroke={surfaceRaised}
        strokeWidth={2}
      />
      <Path
        d="M196 50.5C191.5 47.2 188 44.2 188 40.4A4.3 4.3 0 0 1 196 38.3A4.3 4.3 0 0 1 204 40.4C204 44.2 200.5 47.2 196 50.5Z"
        fill={accent}
      />
      <Path
        d="M36 143Q50 135 64 143T92 143T120 143T148 143T176 143T204 143"
        fill="none"
        strokeWidth={2}
        opacity={0.55}
        {...line}
      />
      <Circle cx={216} cy={143} r={1.8} fill={accent} opacity={0.55} />
      <Circle cx={24} cy={143} r={1.8} fill={border} />
    </>
  );
}

/**
 * The tilted sheet comes first, so that the upright one covers most of it. The sheet's cut corner
 * and the fold share the points 138, 20 and 160, 42; move them together, or a gap opens.
 */
function Document() {
  const { accent, accentSoft, surfaceRaised, border } = useTheme().colors;
  return (
    <>
      <Ellipse
        cx={120}
        cy={80}
        rx={104}
        ry={38}
        fill="none"
        stroke={accent}
        strokeWidth={1}
        opacity={0.4}
        transform="rotate(-16 120 80)"
      />
      <Rect x={96} y={22} width={84} height={112} rx={14} fill={accentSoft} transform="rotate(10 138 78)" />
      <Path
        d="M88 20H138L160 42V126A12 12 0 0 1 148 138H88A12 12 0 0 1 76 126V32A12 12 0 0 1 88 20Z"
        fill={surfaceRaised}
        stroke={border}
        strokeWidth={1.2}
      />
      <Path
        d="M138 20V34A8 8 0 0 0 146 42H160Z"
        fill={accentSoft}
        stroke={border}
        strokeWidth={1.2}
        strokeLinejoin="round"
      />
      <Circle cx={118} cy={60} r={10} fill={accent} />
      <Path d="M98 92A20 18 0 0 1 138 92Z" fill={accent} />
      <Rect x={94} y={104} width={48} height={5} rx={2.5} fill={border} />
      <Rect x={94} y={116} width={32} height={5} rx={2.5} fill={border} />
    </>
  );
}

/**
 * Centred on 0, 0 and reaching 9 units each way, so a `translate` names the place of its centre.
 */
const star = "M0 -9C1 -3 3 -1 9 0C3 1 1 3 0 9C-1 3 -3 1 -9 0C-3 -1 -1 -3 0 -9Z";

/**
 * Not for the clock picture: the star at 216, 26 would lie on its small bubble. In the second star
 * the scale applies before the shift, so its centre stays at 24, 98; the other way round it would
 * move to 14.4, 58.8.
 */
function Sparkles() {
  const { accent } = useTheme().colors;
  return (
    <>
      <Path d={star} fill={accent} transform="translate(216 26)" />
      <Path d={star} fill={accent} opacity={0.6} transform="translate(24 98) scale(0.6)" />
      <Circle cx={222} cy={128} r={3} fill={accent} opacity={0.3} />
    </>
  );
}

/**
 * Touches go through the picture to what lies behind it.
 */
const styles = StyleSheet.create({ picture: { alignSelf: "center", pointerEvents: "none" } });
