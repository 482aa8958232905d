import type { Ref } from "react";
import type { ScrollViewInstance, ScrollViewProps } from "react-native";
import type { AnimatedRef, SharedValue } from "react-native-reanimated";

export type ScrollMoment = {
  contentOffset: { y: number };
  /** The frame of the list. */
  layoutMeasurement: { height: number };
  /** Without the room below the content that makes up for the covered band. */
  contentSize: { height: number };
  velocity?: { y: number };
  /** Where a fling will end, if the platform reports it. */
  targetContentOffset?: { y: number };
};

/** Worklets. */
export type ScrollHandlers = {
  onBeginDrag: (moment: ScrollMoment) => void;
  onScroll: (moment: ScrollMoment) => void;
  onEndDrag: (moment: ScrollMoment) => void;
  onMomentumBegin: () => void;
  onMomentumEnd: () => void;
};

export type ViewportScrollViewProps = Omit<ScrollViewProps, "ref"> & {
  listRef: AnimatedRef<ScrollViewInstance> & Ref<ScrollViewInstance>;
  handlers: ScrollHandlers;
  onMeasure: (size: { height: number } | { contentHeight: number }) => void;
  /** What covers the bottom of the list. */
  bottomInset?: SharedValue<number>;
  /** How many children come before the rows. The list keeps only rows in place when the content above them changes. */
  leadingChildren: number;
};
