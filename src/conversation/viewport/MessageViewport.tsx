import {
  memo,
  useCallback,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  type ReactElement,
  type ReactNode,
  type RefObject,
} from "react";
import { StyleSheet, View, type HostInstance, type ScrollViewProps } from "react-native";
import Animated from "react-native-reanimated";
import { MessageViewportSelection, MessageViewportVisibility } from "../messages/selection";
import { InitialViewportLoading } from "./InitialViewportLoading";
import { measureRow, rowLayoutProps } from "./rowMeasure";
import { useViewportDriver } from "./useViewportDriver";
import {
  createViewportController,
  type ViewportActions,
  type ViewportController,
  type ViewportHistory,
  type ViewportPositionReport,
  type ViewportView,
} from "./viewportController";
import { rowFinder, type ViewportRows } from "./viewportRows";
import { ViewportScrollView } from "./ViewportScrollView";
import type { ViewportIntent } from "./viewportState";

/** A window over an ordered list of messages. */
export type MessageWindow<Item> = {
  /** Identifies the conversation. When it changes, the viewport starts afresh. */
  scopeKey: string;
  /** Oldest first. */
  data: readonly Item[];
  itemKey: (item: Item) => string;
  /** A second id by which an intent may name a row. */
  itemId?: (item: Item) => string;
  /** How many rows to draw before anything is measured: about what fills a screen. */
  initialNumToRender?: number;
  /** Enables loading of older rows. */
  history?: ViewportHistory;
};

type RenderRow<Item> = (info: { item: Item; index: number }) => ReactElement | null;

type ViewportProps<Item> = Omit<ScrollViewProps, "children" | "ref" | "style"> & {
  renderItem: RenderRow<Item>;
  /** Whatever else the rows depend on: they are drawn again when it changes. */
  extraData?: unknown;
  ListHeaderComponent?: ReactElement | null;
  ListFooterComponent?: ReactElement | null;
  ListEmptyComponent?: ReactElement | null;
  /** False leaves the list where it is instead of following the newest row. */
  initialFollow?: boolean;
  initialIntent?: ViewportIntent;
  /** Until it has once been true, only the loading bars are drawn. */
  initialReady?: boolean;
  /** Hides the list until it stands where it should. */
  waitForInitialPosition?: boolean;
  actionsRef?: RefObject<ViewportActions | null>;
  onPosition?: (report: ViewportPositionReport) => void;
  onUserScrollStart?: () => void;
  renderReturnToLatest?: (onPress: () => void) => ReactElement;
};

export type MessageViewportProps<Item> = ViewportProps<Item> &
  (MessageWindow<Item> | ({ window: MessageWindow<Item> } & Partial<MessageWindow<Item>>));

type Size = { height: number } | { contentHeight: number };

/** The scroll engine under every conversation. Callers state what to keep in view, never an offset. */
export function MessageViewport<Item>(props: MessageViewportProps<Item>) {
  const { window, ...rest } = { window: undefined, ...props };
  const merged = { ...rest, ...window } as ViewportProps<Item> & MessageWindow<Item>;
  return <MessageViewportEntry key={merged.scopeKey} {...merged} />;
}

function MessageViewportEntry<Item>({ initialReady = true, ...props }: ViewportProps<Item> & MessageWindow<Item>) {
  const [ready, setReady] = useState(initialReady);
  const [isRevealed, setRevealed] = useState(false);
  if (initialReady && !ready) setReady(true);
  return (
    <View style={styles.fill}>
      {ready && <MessageViewportInstance {...props} onRevealed={setRevealed} />}
      {!isRevealed && <InitialViewportLoading />}
    </View>
  );
}

let instances = 0;

type InstanceProps<Item> = Omit<ViewportProps<Item>, "initialReady"> &
  MessageWindow<Item> & { onRevealed: (isRevealed: boolean) => void };

function MessageViewportInstance<Item>({
  scopeKey,
  data,
  itemKey,
  itemId,
  initialNumToRender = 6,
  history,
  renderItem,
  extraData,
  ListHeaderComponent: header,
  ListFooterComponent: footer,
  ListEmptyComponent: empty,
  initialFollow = true,
  initialIntent,
  waitForInitialPosition = false,
  actionsRef,
  onPosition,
  onUserScrollStart,
  renderReturnToLatest,
  onRevealed,
  ...scrollView
}: InstanceProps<Item>) {
  const [instance] = useState(() => `${scopeKey}:${++instances}`);
  const [view, setView] = useState<ViewportView>({ revealed: !waitForInitialPosition, showsReturnToLatest: false });
  const [controller] = useState(() =>
    createViewportController({
      instance,
      follow: initialFollow,
      waitForInitialPosition,
      initialRows: initialNumToRender,
      initialIntent,
      onChange: setView,
    }),
  );
  const { places } = controller;
  const driver = useViewportDriver(initialFollow, controller.report, instance);
  const { dispatch, isCurrentIdle } = driver;

  const rows = useMemo((): ViewportRows => {
    const keys = data.map(itemKey);
    const indexOf = rowFinder(keys, () => (itemId ? data.map(itemId) : []));
    return { keys, indexOf, layoutAt: places.layoutAt };
  }, [data, itemKey, itemId, places]);
  // Set during the render, which already needs the space around the drawn rows. Setting the same keys twice changes
  // nothing.
  places.setKeys(rows.keys, rows.indexOf);
  const drawn = controller.drawnRows(rows);

  const { cells, measureRows } = useDrawnCells(controller);
  const onMeasure = useCallback(
    (size: Size) => {
      measureRows();
      dispatch({ type: "layout", ...size });
    },
    [measureRows, dispatch],
  );

  useLayoutEffect(() => controller.connect({ dispatch, isCurrentIdle }), [controller, dispatch, isCurrentIdle]);
  useLayoutEffect(() => {
    const hasReturnToLatest = renderReturnToLatest !== undefined;
    controller.update({ rows, history, onPosition, onUserScrollStart, hasReturnToLatest });
    measureRows();
  });
  useLayoutEffect(() => onRevealed(view.revealed), [onRevealed, view.revealed]);
  useEffect(() => {
    if (!view.revealed) return;
    const frame = requestAnimationFrame(controller.drawAround);
    return () => cancelAnimationFrame(frame);
  }, [controller, view.revealed]);
  useLayoutEffect(() => {
    if (initialIntent) controller.request(initialIntent, true);
  }, [controller, initialIntent]);

  useEffect(() => {
    const { actions } = controller;
    if (actionsRef) actionsRef.current = actions;
    return () => {
      if (actionsRef?.current === actions) actionsRef.current = null;
    };
  }, [controller, actionsRef]);
  const { isSelecting, select } = useSelecting();

  return (
    <MessageViewportSelection value={select}>
      <Animated.View
        style={[styles.fill, driver.feedbackStyle, !view.revealed && styles.hidden]}
        aria-hidden={!view.revealed}
        importantForAccessibility={view.revealed ? "auto" : "no-hide-descendants"}
      >
        <ViewportScrollView
          bounces={false}
          overScrollMode="never"
          showsVerticalScrollIndicator={false}
          // Otherwise the first tap on a button would only close the keyboard.
          keyboardShouldPersistTaps="handled"
          {...scrollView}
          listRef={driver.listRef}
          handlers={driver.handlers}
          bottomInset={driver.bottomInset}
          onMeasure={onMeasure}
          leadingChildren={2}
        >
          <View collapsable={false}>{header}</View>
          <View collapsable={false} style={{ height: places.roomBefore(drawn.first) }} />
          {data.slice(drawn.first, drawn.end).map((item, position) => {
            const index = drawn.first + position;
            const key = rows.keys[index]!;
            const cell = { rowKey: key, item, index, renderItem: renderItem as RenderRow<unknown>, extraData };
            return <ViewportCell key={key} {...cell} controller={controller} cells={cells} instance={instance} />;
          })}
          <View collapsable={false} style={{ height: places.roomFrom(drawn.end) }} />
          {data.length === 0 && empty}
          {footer}
        </ViewportScrollView>
      </Animated.View>
      {view.showsReturnToLatest && !isSelecting && renderReturnToLatest && (
        <Animated.View style={[styles.returnToLatest, driver.returnToLatestStyle]}>
          {renderReturnToLatest(controller.actions.follow)}
        </Animated.View>
      )}
    </MessageViewportSelection>
  );
}

type Cells = Map<string, HostInstance>;

/** The drawn rows, and a function that measures where they lie now. */
function useDrawnCells(controller: ViewportController): { cells: Cells; measureRows: () => void } {
  const cells = useRef<Cells>(new Map()).current;
  const measureRows = useCallback(() => {
    let moved = false;
    for (const [key, cell] of cells) {
      const place = measureRow(cell);
      if (place && controller.places.place(key, place.y, place.height)) moved = true;
    }
    if (moved) controller.rowsPlaced();
  }, [cells, controller]);
  return { cells, measureRows };
}

/** Whether the user is choosing messages. Each group of messages reports this by a token of its own. */
function useSelecting() {
  const [tokens, setTokens] = useState<ReadonlySet<object>>(new Set());
  const select = useCallback((token: object, active: boolean) => {
    setTokens((before) => {
      if (before.has(token) === active) return before;
      const after = new Set(before);
      if (active) after.add(token);
      else after.delete(token);
      return after;
    });
  }, []);
  return { isSelecting: tokens.size > 0, select };
}

type CellProps = {
  rowKey: string;
  item: unknown;
  index: number;
  renderItem: RenderRow<unknown>;
  extraData: unknown;
  controller: ViewportController;
  cells: Cells;
  instance: string;
};

/** Drawn again only when its own row, place or way of drawing changes. */
const ViewportCell = memo(function ViewportCell(props: CellProps): ReactNode {
  const { rowKey, item, index, renderItem, controller, cells, instance } = props;
  const { places, visibility } = controller;
  const visible = useMemo(
    () => ({
      subscribe: (listener: () => void) => visibility.subscribe(rowKey, listener),
      getSnapshot: () => visibility.has(rowKey),
    }),
    [visibility, rowKey],
  );
  const keepCell = useCallback(
    (cell: HostInstance | null) => {
      if (cell) {
        cells.set(rowKey, cell);
      } else {
        cells.delete(rowKey);
        places.remove(rowKey);
      }
    },
    [cells, places, rowKey],
  );
  return (
    <View
      ref={keepCell}
      nativeID={`message-viewport-${instance}-${rowKey}`}
      collapsable={false}
      {...rowLayoutProps(({ y, height }) => {
        if (places.place(rowKey, y, height)) controller.rowsPlaced();
      })}
    >
      <MessageViewportVisibility value={visible}>{renderItem({ item, index })}</MessageViewportVisibility>
    </View>
  );
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  hidden: { opacity: 0 },
  returnToLatest: { position: "absolute", left: 0, right: 0, alignItems: "center", pointerEvents: "box-none" },
});
