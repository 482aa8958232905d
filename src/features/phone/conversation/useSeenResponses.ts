import { useCallback, useEffect, useRef, useState } from "react";
import { StyleSheet } from "react-native";
import { PHONE_LIST_MARGIN } from "@/conversation/phone/PhoneMessageViewport";
import type { ViewportPositionReport } from "@/conversation/viewport";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { useAppStore } from "@/session/store";
import { useChatLayout, useScreenFocused } from "@/slots/seam";
import { useAppActive } from "@/ui/page";
import type { MurmurFrame } from "./MurmurRow";
import { createSeenReports, isFooterPartVisible, responsesOnScreen } from "./seenResponses";

type SeenResponsesInput = {
  beingId: string;
  /** Those that the list draws. */
  rows: readonly PhoneModeMessage[];
  murmurId: string | undefined;
  /** Collects the ids of all responses that were reported as seen. */
  displayed: Set<string>;
};

/**
 * Reports which of the being's responses the user has seen: everything visible while this page is in front, including
 * the murmur.
 */
export function useSeenResponses({ beingId, rows, murmurId, displayed }: SeenResponsesInput) {
  const hasServer = useAppStore(({ accessToken }) => Boolean(accessToken));
  const focused = useScreenFocused();
  const isInFront = useAppActive();
  const layout = useChatLayout();
  const [report] = useState(() => createSeenReports(beingId, displayed));
  const last = useRef<ViewportPositionReport>(undefined);
  const murmur = useRef<MurmurFrame>(undefined);
  const { paddingBottom, paddingVertical, padding } = StyleSheet.flatten(layout.listContent) ?? {};
  const margin = paddingBottom ?? paddingVertical ?? padding;
  const bottomSpace = typeof margin === "number" ? margin : PHONE_LIST_MARGIN;

  const look = () => {
    if (!last.current || !focused || !isInFront) return;
    const { state } = last.current;
    const frame = murmur.current;
    const isVisible = frame && isFooterPartVisible(state, frame.footerHeight, frame, bottomSpace);
    const said = murmurId ? { stateId: murmurId, isVisible: Boolean(isVisible) } : undefined;
    void report(responsesOnScreen({ rows, report: last.current, murmur: said }));
  };
  const latest = useRef(look);
  useEffect(() => {
    latest.current = look;
  });
  useEffect(() => {
    // The next murmur is measured anew.
    if (!murmurId) murmur.current = undefined;
  }, [murmurId]);
  useEffect(() => latest.current(), [rows, murmurId, focused, isInFront, hasServer]);
  return {
    onPosition: useCallback((position: ViewportPositionReport) => {
      last.current = position;
      latest.current();
    }, []),
    onMurmur: useCallback((frame: MurmurFrame) => {
      murmur.current = frame;
      latest.current();
    }, []),
  };
}
