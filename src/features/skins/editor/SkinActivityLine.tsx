/*
 * Shows a single line with bouncing dots, a text and the elapsed seconds. `SkinActivityLine`
 * merges two sources, the server's activity from the skin store and the local studio's activity,
 * into a phase, a target and a start time. It hands these to `ActivityLine`, which only draws and
 * can also be used on its own with a ready-made text.
 */
import { useEffect, useState, useSyncExternalStore } from "react";
import { StyleSheet, View } from "react-native";
import Animated, {
  cancelAnimation,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from "react-native-reanimated";
import { conversationColumn } from "@/conversation/messages";
import { exists, useTranslation } from "@/core/i18n";
import { useReducedMotion } from "@/core/shared/accessibilitySettings";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { systemClock } from "@/platform/clock";
import type { SkinActivity } from "@/skins/designer/conversation.types";
import { skinImageFeedback, targetName, targetText, toolPhase } from "@/skins/designer/timeline";
import { skinPreviewGallery } from "@/skins/previews/scenes";
import type { ClientStudio, StudioActivity } from "@/skins/studio/ClientStudio";
import { useSkinStore } from "@/skins/workspace/state";
import { useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";

type SkinActivityLineProps = {
  skinId: string;
  runId: string;
  studio?: ClientStudio;
  running: boolean;
  waiting: boolean;
  ready: boolean;
};

const noActivity = () => undefined;
const neverChanges = () => () => undefined;

/**
 * Every server phase other than "designing" and "tool" reads as waiting, and so does a missing
 * activity. For image generation the phase depends on the image operation, not on the tool name
 * alone.
 */
function phaseOf(server: SkinActivity | undefined): string {
  if (server?.phase === "designing") return "designing";
  if (server?.phase !== "tool") return "waiting";
  const { toolName, imageOperation } = server;
  return toolName === "generate_image" ? skinImageFeedback(imageOperation, []).phase : toolPhase(toolName);
}

type Words = Parameters<typeof targetText>[0];

/**
 * Picks the most specific name available: a gallery page, then the device's scene, then the
 * targets of the tool, and finally the text for everything.
 */
function targetOf(words: Words, device: StudioActivity | undefined, server: SkinActivity | undefined): string {
  const { t } = words;
  // The root scene stands for several pages, so its state decides which one is meant. Without a
  // matching gallery entry, the scene's own name is used below.
  const page = device?.scene === "root" && skinPreviewGallery.find(({ state }) => state === device.state);
  if (page) return t("skinStudio.pageName", { name: t(page.title) });
  if (device?.scene) return targetName(words, device.scene);
  // The device's values take precedence field by field. If the device reports components but no
  // tool, its components are combined with the server's tool name.
  const tool = device?.tool ?? server?.toolName ?? "";
  const targets = device?.components ?? server?.targets ?? [];
  const names = tool === "generate_image" ? skinImageFeedback(server?.imageOperation, targets).targets : targets;
  return targetText(words, tool, names) || t("skinStudio.targets.all");
}

/** What the designer is doing right now, and for how long. */
export function SkinActivityLine({ skinId, runId, studio, running, waiting, ready }: SkinActivityLineProps) {
  const { t } = useTranslation();
  const latest = useSkinStore((state) => state.activities[skinId]);
  const isOnline = useCompanionRealtimeStore((state) => state.connectionState === "connected");
  const working = useSyncExternalStore(studio?.subscribeActivity ?? neverChanges, studio?.getActivity ?? noActivity);
  // The store holds one activity per skin, which may still belong to an earlier run.
  const server = latest?.runId === runId ? latest : undefined;
  // Once the server reports a phase other than "tool", the studio's activity no longer counts.
  // Without any server activity for this run, the studio's is still used.
  const device = server && server.phase !== "tool" ? undefined : working;
  const isBusy = ready && isOnline && running && !waiting;
  // Zero means no timer. The device's start time comes first; without one, a server activity that
  // started at 5000 gives 5000, unless its phase is "idle", which gives 0.
  const startedAt = isBusy ? (device?.startedAt ?? (server?.phase === "idle" ? 0 : (server?.startedAt ?? 0))) : 0;
  // Must stay below the hooks, which have to run on every render.
  if (!ready || !(running || waiting)) return null;

  const words = { t, exists };
  const phase = waiting ? "question" : (device?.phase ?? phaseOf(server));
  const text = t(`skinStudio.activity.${phase}`, { target: targetOf(words, device, server) });
  // While a run continues offline, the text is empty and the start time 0, so an empty line of the
  // same height remains.
  return <ActivityLine isBusy={isBusy} text={isBusy || waiting ? text : ""} startedAt={startedAt} />;
}

/** Keeps its height without a text, so that nothing jumps. */
export function ActivityLine({ isBusy, text, startedAt }: { isBusy: boolean; text: string; startedAt: number }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const seconds = useSecondsSince(startedAt);
  return (
    <View style={[conversationColumn, styles.line]} aria-busy={isBusy}>
      {isBusy && (
        <View style={styles.dots} aria-hidden>
          {[0, 140, 280].map((delay) => (
            <DesignRunningDot key={delay} delay={delay} color={colors.accent} />
          ))}
        </View>
      )}
      {text !== "" && (
        <ProductText role="caption" tone="secondary" aria-live="polite" numberOfLines={1} style={styles.text}>
          {text}
        </ProductText>
      )}
      {startedAt > 0 && (
        <ProductText role="caption" tone="muted" style={styles.seconds}>
          {t("skinStudio.activity.elapsed", { seconds })}
        </ProductText>
      )}
    </View>
  );
}

function useSecondsSince(startedAt: number): number {
  const [now, setNow] = useState(systemClock.now);
  useEffect(() => {
    // A start time of 0 needs no ticking, and the caller hides the seconds then.
    if (!startedAt) return;
    const look = () => setNow(systemClock.now());
    // Reads the clock at once, because `now` may date from the mount or from an earlier activity.
    // Otherwise the first second would be counted from that old value.
    look();
    const timer = systemClock.setInterval(look, 1_000);
    return () => systemClock.clearInterval(timer);
  }, [startedAt]);
  // Rounds down, so 2,400 ms show as 2. A start time ahead of this clock, for example one set by a
  // server whose clock is fast, gives 0 and not a negative number.
  return Math.max(0, Math.floor((now - startedAt) / 1000));
}

function DesignRunningDot({ delay, color }: { delay: number; color: string }) {
  const isStill = useReducedMotion();
  const lift = useSharedValue(0);
  useEffect(() => {
    // Without motion no animation is started. If the setting changes midway, the cleanup has
    // already cancelled the running one.
    if (isStill) return;
    const [up, down] = [withTiming(-5, { duration: 220 }), withTiming(0, { duration: 220 })];
    // One cycle takes 220 ms up, 220 ms down and 400 ms of rest, 840 ms in all, and repeats until
    // cancelled. The starting delays of 0, 140 and 280 ms therefore keep the dots in a steady
    // wave. `ReduceMotion.Never` leaves the decision about motion to the check above.
    lift.value = withDelay(
      delay,
      withRepeat(withSequence(up, down, withDelay(400, withTiming(0, { duration: 0 }))), -1),
      ReduceMotion.Never,
    );
    return () => cancelAnimation(lift);
  }, [delay, isStill, lift]);
  const moving = useAnimatedStyle(() => ({ transform: [{ translateY: lift.value }] }));
  return <Animated.View style={[styles.dot, { backgroundColor: color }, moving]} />;
}

/**
 * The fixed height is what keeps the layout still when the text is empty. Digits of equal width
 * keep the counter from shifting as it ticks.
 */
const styles = StyleSheet.create({
  line: { height: 32, flexDirection: "row", alignItems: "center", gap: 8, paddingHorizontal: 20 },
  dots: { flexDirection: "row", gap: 4 },
  dot: { width: 6, height: 6, borderRadius: 3 },
  text: { flexShrink: 1 },
  seconds: { fontVariant: ["tabular-nums"] },
});
