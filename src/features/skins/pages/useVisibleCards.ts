/*
 * Works out which skin cards overlap the visible part of a scrolled page. Layout and scroll events
 * store their measurements in a ref, which causes no render, and each then recomputes the list.
 * State changes only when the visible ids do, so scrolling within the same cards doesn't render
 * again.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from "react-native";

type Section = "mine" | "presets";
type Span = { y: number; height: number };

/** Which of the cards are on screen: only these take pictures or download them. */
export function useVisibleCards(skins: { id: string }[]) {
  const [visible, setVisible] = useState<string[]>([]);
  const places = useRef({
    viewport: { y: 0, height: 0 },
    sections: { mine: 0, presets: 0 },
    columns: { mine: 0, presets: 0 },
    cards: new Map<string, Span>(),
  });
  const order = useRef(skins);

  const update = useCallback(() => {
    const { viewport, sections, columns, cards } = places.current;
    const isVisible = (skin: { id: string }) => {
      const card = cards.get(skin.id);
      if (!card || viewport.height <= 0) return false;
      const section: Section = "release" in skin ? "presets" : "mine";
      // Layout positions are relative to the parent, so the offsets are added up: section 600,
      // column 40 and card 200 give 840. With a viewport of 800 scrolled to 100, the card is
      // visible, as 840 is below 900.
      const top = sections[section] + columns[section] + card.y;
      return top < viewport.y + viewport.height && top + card.height > viewport.y;
    };
    const next = order.current.filter(isVisible).map(({ id }) => id);
    setVisible((current) => (current.join() === next.join() ? current : next));
  }, []);

  const ids = skins.map(({ id }) => id).join();
  useEffect(() => {
    order.current = skins;
    const known = new Set(ids.split(","));
    // Forgets removed cards, so that old measurements don't pile up.
    for (const id of [...places.current.cards.keys()]) if (!known.has(id)) places.current.cards.delete(id);
    update();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- the ids stand for the list
  }, [ids, update]);

  // Returns a handler that stores first and then updates, because the update reads what was
  // stored.
  const place = (store: (layout: Span) => void) => (event: LayoutChangeEvent) => {
    store(event.nativeEvent.layout);
    update();
  };
  return {
    visible,
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      places.current.viewport.y = nativeEvent.contentOffset.y;
      update();
    },
    onViewport: place(({ height }) => void (places.current.viewport.height = height)),
    onSection: (section: Section) => place(({ y }) => void (places.current.sections[section] = y)),
    onColumn: (section: Section) => place(({ y }) => void (places.current.columns[section] = y)),
    onCard: (id: string) => place((layout) => void places.current.cards.set(id, layout)),
  };
}
