import { useCallback, useRef, useState, type ReactNode } from "react";
import { Image, PixelRatio, StyleSheet, View, type DimensionValue, type HostInstance } from "react-native";
import { systemClock, type Timer } from "@/platform/clock";
import { viewCapture } from "@/platform/viewCapture";
import { AVATAR_SIDE, type SquareComposition } from "./cropImage";

type Job = { composition: SquareComposition; resolve: (uri: string) => void; reject: (failure: unknown) => void };

const TIMEOUT_MS = 15_000;

const part = (of: number): DimensionValue => `${of * 100}%`;

/** Draws images on coloured squares: `element` must be mounted, out of sight, while `compose` runs. */
export function useSquareComposer(): {
  compose: (composition: SquareComposition) => Promise<string>;
  element: ReactNode;
} {
  const [job, setJob] = useState<Job | null>(null);
  const square = useRef<HostInstance>(null);
  const compose = useCallback(async (composition: SquareComposition) => {
    let timer: Timer | undefined;
    try {
      return await new Promise<string>((resolve, reject) => {
        timer = systemClock.setTimeout(() => reject(new Error("avatar composition timed out")), TIMEOUT_MS);
        setJob({ composition, resolve, reject });
      });
    } finally {
      systemClock.clearTimeout(timer);
      setJob(null);
    }
  }, []);

  if (!job) return { compose, element: null };
  const { uri, placement, color } = job.composition;
  const capture = () => {
    if (!viewCapture) return job.reject(new Error("view_capture_unavailable"));
    viewCapture.captureRef(square, { format: "png", result: "tmpfile" }).then(job.resolve, job.reject);
  };
  return {
    compose,
    element: (
      <View ref={square} collapsable={false} style={[styles.square, { backgroundColor: color }]}>
        <Image
          source={{ uri }}
          fadeDuration={0}
          // The image has loaded, but is drawn only one frame later.
          onLoad={() => systemClock.requestFrame(() => systemClock.requestFrame(capture))}
          onError={() => job.reject(new Error("image_unreadable"))}
          style={{
            position: "absolute",
            left: part(placement.x),
            top: part(placement.y),
            width: part(placement.width),
            height: part(placement.height),
          }}
        />
      </View>
    ),
  };
}

const side = AVATAR_SIDE / PixelRatio.get();
const styles = StyleSheet.create({
  square: { position: "absolute", left: -2 * side, width: side, height: side, overflow: "hidden" },
});
