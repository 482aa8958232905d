import { useEffect, useRef, useState } from "react";
import { PixelRatio, type HostInstance } from "react-native";
import { feedback, showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { withDeadline } from "@/core/shared/deadline";
import type { BeingIdentity } from "@/data/projections/chats";
import { nextFrame } from "@/platform/clock";
import { useGrowthAppearance } from "@/session/account/growth";
import { askServer } from "@/session/server/askServer";
import { accessToken, session } from "@/session/state";
import { growthBackground } from "@/ui/growth/pictures";
import { MOST_PIXELS, type Size } from "@/ui/media/placement";
import { exportKeepsakePage, keepsakeExportSupported, MAX_HEIGHT, type ExportAction } from "./exportKeepsakePage";
import type { SharedContent } from "./KeepsakeSharePage";
import type { KeepsakeReference } from "./references";
import { prepareKeepsakeShareMedia } from "./shareMedia";

const DEADLINE_MS = 20_000;

type Exported = {
  beingId: string;
  being: BeingIdentity | undefined;
  references: KeepsakeReference[];
  savedWorkId?: string;
  onDone: (text: string) => void;
};

/** The scale at which a page is drawn, so that its pixels fit into the phone's memory. */
function drawingScale({ width, height }: Size, ratio: number): number {
  return Math.min(1, Math.sqrt(MOST_PIXELS / (width * height * ratio * ratio)), MAX_HEIGHT / (height * ratio));
}

/** Prepares a page of messages, and shares or saves its picture. After a failure the next try begins anew. */
export function useKeepsakeExport({ beingId, being, references, savedWorkId, onDone }: Exported) {
  const backgroundSource = growthBackground(useGrowthAppearance(beingId)?.backgroundAssetKey);
  const [content, setContent] = useState<SharedContent>();
  const [scale, setScale] = useState(1);
  const [action, setAction] = useState<ExportAction>();
  const [failure, setFailure] = useState("");
  const [saved, setSaved] = useState(false);
  const page = useRef<HostInstance>(null);
  const drawing = useRef<{ size?: Size; isLoaded: boolean; settle?: (failure?: Error) => void }>({ isLoaded: false });
  const prepared = useRef<Promise<void>>(undefined);
  const [closing] = useState(() => new AbortController());
  const isRunning = useRef(false);
  /** Id of the toast that reports an earlier try. */
  const toast = useRef(0);
  useEffect(() => () => closing.abort(), [closing]);

  async function load(signal: AbortSignal): Promise<void> {
    const request = { beingId, references, savedWorkId };
    const answer = await askServer((client) => client.prepareKeepsakeShare(request, { signal }), DEADLINE_MS);
    if (answer.kind !== "answered") throw new Error("unanswered");
    const { me } = session();
    const look = {
      userAvatarRef: answer.data.userAvatarRef || (me?.avatarRef ?? ""),
      beingAvatarRef: answer.data.beingAvatarRef || (being?.avatarRef ?? ""),
      backgroundRef: being?.chatBackgroundRef ?? "",
      backgroundSource,
    };
    const media = await prepareKeepsakeShareMedia(accessToken(), answer.data, look, closing.signal);
    if (signal.aborted) return;
    const drawn = new Promise<void>((resolve, reject) => {
      drawing.current = { isLoaded: false, settle: (problem) => (problem ? reject(problem) : resolve()) };
    });
    setContent({ answer: answer.data, media });
    await drawn;
  }

  /** Resolves when the page has been drawn. Rejects after the deadline. */
  function prepare(): Promise<void> {
    prepared.current ??= withDeadline(DEADLINE_MS, load).catch((failure: unknown) => {
      prepared.current = undefined;
      setContent(undefined);
      throw failure;
    });
    return prepared.current;
  }

  function report(key: string) {
    if (closing.signal.aborted) return;
    setFailure(key);
    feedback.remove(toast.current);
    toast.current = showFeedback({ kind: "error", text: t(key) });
  }

  async function run(wanted: ExportAction): Promise<void> {
    if (isRunning.current || !keepsakeExportSupported() || (wanted === "save" && saved)) return;
    if (references.length === 0 && !savedWorkId) return;
    isRunning.current = true;
    setAction(wanted);
    setFailure("");
    feedback.remove(toast.current);
    try {
      await prepare();
    } catch {
      report("growth.sharePrepareFailed");
      isRunning.current = false;
      return setAction(undefined);
    }
    try {
      const fitting = drawingScale(drawing.current.size!, PixelRatio.get());
      setScale(fitting);
      if (fitting < 1) await nextFrame();
      const isDone = await exportKeepsakePage(page, t("growth.shareQuote"), wanted, closing.signal);
      if (isDone && !closing.signal.aborted) {
        if (wanted === "save") setSaved(true);
        onDone(t(wanted === "save" ? "growth.savedToGallery" : "growth.shareCompleted"));
      }
    } catch (error) {
      const isRefused = error instanceof Error && error.message === "growth.saveImagePermission";
      report(
        isRefused ? "growth.saveImagePermission" : wanted === "save" ? "growth.saveImageFailed" : "growth.exportFailed",
      );
    }
    isRunning.current = false;
    setScale(1);
    setAction(undefined);
  }

  const look = () => {
    const { size, isLoaded, settle } = drawing.current;
    if (size && isLoaded) settle?.();
  };
  return {
    content,
    action,
    failure,
    saved,
    run,
    /** Shows the page without exporting it. */
    show: () => void prepare().catch(() => report("growth.sharePrepareFailed")),
    pageProps: {
      ref: page,
      scale,
      onSize(size: Size) {
        drawing.current.size = size;
        look();
      },
      onLoaded() {
        drawing.current.isLoaded = true;
        look();
      },
      onFailed: () => drawing.current.settle?.(new Error("picture")),
    },
  };
}
