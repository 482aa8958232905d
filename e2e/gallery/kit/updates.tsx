/*
 * Lays out the update status screen in all its sample states at once, so they can be compared side
 * by side. Each sample is a partial set of props laid over common defaults and drawn in a
 * phone-sized box. The retry, confirm and defer handlers do nothing, so no box ever changes state.
 */
import type { ComponentProps } from "react";
import { ScrollView, View } from "react-native";
import { AppUpdateStatus } from "@/app/update/AppUpdateStatus";
import { BrandPrelude } from "@/ui/brand/BrandPrelude";

const MIB = 1_048_576;
/**
 * Spelled out because the merge over the defaults is shallow: a sample that gives `metrics`
 * replaces the whole object and must bring all three fields.
 */
const unknown = { downloadedBytes: undefined, totalBytes: undefined, bytesPerSecond: undefined };
type Props = Partial<ComponentProps<typeof AppUpdateStatus>>;

/**
 * Samples with metrics keep the default progress of 0. Their byte counts, 3 of 12 MiB, amount to a
 * quarter.
 */
const states: Props[] = [
  { stage: "checking" },
  { stage: "preparing" },
  { stage: "awaitingConsent", downloadBytes: 12_340_001 },
  { stage: "awaitingConsent", downloadBytes: 4_000_000, busy: true },
  { stage: "downloading", progress: 0.32 },
  {
    stage: "downloading",
    metrics: { downloadedBytes: 3 * MIB, totalBytes: 12 * MIB, bytesPerSecond: 640_000 },
  },
  { stage: "downloading", metrics: { ...unknown, downloadedBytes: 3 * MIB } },
  { stage: "applying" },
  { stage: "checking", error: "download" },
  { stage: "downloading", error: "download", progress: 0.32 },
  {
    stage: "downloading",
    error: "download",
    metrics: { downloadedBytes: 3 * MIB, totalBytes: 12 * MIB, bytesPerSecond: undefined },
  },
  { stage: "preparing", error: "size" },
  { stage: "applying", error: "reload" },
  { stage: "applying", error: "reloadStalled", busy: true },
  { stage: "applying", error: "reloadStalled" },
];

const SCREEN = { width: 390, height: 844 };

/** Every stage of an update over the air, with its errors and retries, each on its screen. */
export default function UpdateStates() {
  const nothing = () => undefined;
  // The row is 5 × 390 = 1950 wide, so the 15 samples wrap into three rows of five.
  return (
    <ScrollView contentContainerStyle={{ flexDirection: "row", flexWrap: "wrap", width: 5 * SCREEN.width }}>
      {states.map((state, place) => (
        <View key={place} style={SCREEN}>
          <BrandPrelude
            mode="loading"
            loadingContent={
              <AppUpdateStatus
                stage="checking"
                progress={0}
                metrics={unknown}
                busy={false}
                onRetry={nothing}
                onConfirm={nothing}
                onDefer={nothing}
                {...state}
              />
            }
          />
        </View>
      ))}
    </ScrollView>
  );
}
