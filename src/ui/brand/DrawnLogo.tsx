/*
 * Draws the logo's lines by moving the gap of a dashed stroke, with one shared progress for all
 * parts. Each line has its own stretch of that progress, and the stretches overlap: the heart from
 * 0.04 to 0.6, the wires one after another from 0.42 to 0.8, then the dots. Reanimated updates the
 * props, so no frame needs a React render.
 */
import Animated, { useAnimatedProps, type SharedValue } from "react-native-reanimated";
import { Circle, G, Path, Svg } from "react-native-svg";
import { ostrelLogoGeometry as geometry, useTheme } from "@/slots/theme";
import { ramp } from "./preludeTimeline";

/**
 * Made once, outside the components: a new type on each render would mount the paths anew.
 */
const AnimatedPath = Animated.createAnimatedComponent(Path);
const AnimatedGroup = Animated.createAnimatedComponent(G);

/** The logo as if a pen drew it, while `progress` goes from 0 to 1; then it looks like the static one. */
export function DrawnLogo({ size, progress }: { size: number; progress: SharedValue<number> }) {
  const { stroke, fill } = useTheme().colors.brandMark;
  // The dots begin to appear at 0.65, while the last wire is drawn until 0.8.
  const dots = useAnimatedProps(() => ({ opacity: ramp(progress.value, 0.65, 0.9) }));
  return (
    <Svg width={size} height={size} viewBox={geometry.viewBox}>
      <LogoStroke
        progress={progress}
        d={geometry.heart}
        length={geometry.lengths.heart}
        from={0.04}
        to={0.6}
        width={geometry.outline}
        stroke={stroke}
        fill={fill}
      />
      {geometry.wires.map((points, index) => (
        <LogoStroke
          key={points}
          progress={progress}
          d={`M${points.split(" ").join("L")}`}
          length={geometry.lengths.wires[index] ?? 0}
          from={0.42 + 0.06 * index}
          to={0.68 + 0.06 * index}
          width={geometry.wire}
          stroke={stroke}
          fill="none"
        />
      ))}
      <AnimatedGroup animatedProps={dots}>
        {geometry.dots.map(({ x, y }) => (
          <Circle key={`${x},${y}`} cx={x} cy={y} r={geometry.dot} fill={stroke} />
        ))}
      </AnimatedGroup>
    </Svg>
  );
}

type LogoStrokeProps = {
  progress: SharedValue<number>;
  d: string;
  /**
   * In units of the `viewBox`. Too small a value leaves the end of the line undrawn, too large a
   * one finishes it before `to`.
   */
  length: number;
  /** The part of the progress in which this line is drawn. */
  from: number;
  to: number;
  width: number;
  stroke: string;
  fill: string;
};

function LogoStroke({ progress, d, length, from, to, width, stroke, fill }: LogoStrokeProps) {
  // Dash and gap are both as long as the line. An offset of the full length shows only the gap, 0
  // only the dash; for the heart, half drawn means 224.15 * 0.5, about 112. The fill fades in at
  // the same pace.
  const drawing = useAnimatedProps(() => {
    const drawn = ramp(progress.value, from, to);
    return { strokeDashoffset: length * (1 - drawn), fillOpacity: drawn };
  });
  return (
    <AnimatedPath
      animatedProps={drawing}
      d={d}
      fill={fill}
      stroke={stroke}
      strokeWidth={width}
      strokeLinecap="round"
      strokeLinejoin="round"
      strokeDasharray={[length, length]}
    />
  );
}
