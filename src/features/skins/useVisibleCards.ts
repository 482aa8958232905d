import { useCallback, useEffect, useRef, useState } from "react";
import type { HostInstance, NativeScrollEvent, NativeSyntheticEvent } from "react-native";

/**
 * Which cards are on screen: only these take or download pictures. Positions are measured anew each time, because a
 * card gets no layout event when it only moves, for example after another card was deleted.
 */
export function useVisibleCards(skins: { id: string }[]) {
  const [visible, setVisible] = useState<string[]>([]);
  const content = useRef<HostInstance>(null);
  const cards = useRef(new Map<string, HostInstance>());
  const viewport = useRef({ y: 0, height: 0 });

  const update = useCallback(() => {
    const start = content.current?.getBoundingClientRect().top ?? 0;
    const { y, height } = viewport.current;
    const isVisible = ([, card]: [string, HostInstance]) => {
      const { top, bottom } = card.getBoundingClientRect();
      return height > 0 && top - start < y + height && bottom - start > y;
    };
    const next = [...cards.current].filter(isVisible).map(([id]) => id);
    setVisible((current) => (current.join() === next.join() ? current : next));
  }, []);
  const ids = skins.map(({ id }) => id).join();
  useEffect(update, [update, ids]);

  return {
    visible,
    content,
    onContent: update,
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      viewport.current.y = nativeEvent.contentOffset.y;
      update();
    },
    onViewport({ nativeEvent }: { nativeEvent: { layout: { height: number } } }) {
      viewport.current.height = nativeEvent.layout.height;
      update();
    },
    refOf: (id: string) => (card: HostInstance | null) => {
      if (card) cards.current.set(id, card);
      else cards.current.delete(id);
    },
  };
}
