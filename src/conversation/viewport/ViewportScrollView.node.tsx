import { ScrollView } from "react-native";
import type { ViewportScrollViewProps } from "./viewportScroll.types";

/** Tests of components lay nothing out: the rows are there, and nothing moves. */
export function ViewportScrollView(props: ViewportScrollViewProps) {
  const { listRef, handlers: _, onMeasure, bottomInset, leadingChildren, ...scrollView } = props;
  return <ScrollView {...scrollView} ref={listRef} />;
}
