import { useRef, useState, type RefObject } from "react";
import { ActivityIndicator, Pressable, View } from "react-native";
import { showFeedback } from "@/core/feedback/feedback";
import { useTranslation } from "@/core/i18n";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { beingChatBackgroundCache } from "@/data/media/imageCaches";
import type { ChatBackgroundDraft } from "@/session/account/imageEdits";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { AppearanceSlider, IconBadge, PrimaryButton, ProductButton, ProductHeader, ProductText } from "@/ui/kit";
import { useDisplayUri } from "@/ui/media/displayUri";
import { centred, type Placement } from "@/ui/media/placement";
import { useImageCache } from "@/ui/media/useImageCache";
import { useImageSize } from "@/ui/media/useImageSize";
import { imagePickFailureText, useRecoverableImagePicker } from "@/ui/pickers";
import { FeedbackModal } from "@/ui/sheets";
import { defaultChatSurfaceTransparency, KeyboardSafeAreaView } from "@/ui/surface";
import { BackgroundStage, ScreenFrame } from "./BackgroundStage";
import { createChatBackgroundDraft } from "./chatBackgroundDraft";

type EditorProps = {
  /** A background chosen before but not uploaded yet; it goes before the stored one. */
  initialDraft?: ChatBackgroundDraft | null;
  backgroundRef?: string;
  initialFocalX?: number;
  initialFocalY?: number;
  initialZoom?: number;
  initialSurfaceTransparency?: number;
  /** There is one to remove, stored or chosen. */
  hasBackground: boolean;
  onClose: () => void;
  onConfirm: (edit: ChatBackgroundDraft | { remove: true }) => void;
  /** Called before and after the system's picker opens: Android may end the app behind it. */
  onBeforeChoose?: () => unknown;
  onPickerSettled?: () => void;
};

type BeingChatBackgroundEditorProps = EditorProps & { visible: boolean };

/** Chooses the image behind a being's chats, its place, and how much the chat lets through of it. */
export function BeingChatBackgroundEditor({ visible, ...editor }: BeingChatBackgroundEditorProps) {
  return (
    <FeedbackModal
      visible={visible}
      animationType="slide"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={editor.onClose}
    >
      {/* Other initial values start a new edit. Drawing the owner again keeps the user's work. */}
      <Editor key={initialValues(editor)} {...editor} />
    </FeedbackModal>
  );
}

const initialValues = (editor: EditorProps) =>
  JSON.stringify([
    editor.initialDraft?.uri ?? "",
    editor.backgroundRef ?? "",
    editor.initialFocalX ?? centred.focalX,
    editor.initialFocalY ?? centred.focalY,
    editor.initialZoom ?? centred.zoom,
    editor.initialSurfaceTransparency ?? defaultChatSurfaceTransparency,
  ]);

function Editor(props: EditorProps) {
  const { initialDraft, initialFocalX, initialFocalY, initialZoom, onClose, onConfirm } = props;
  const { t } = useTranslation();
  const { colors, resolvedTheme } = useTheme();
  const [theme, setTheme] = useState(resolvedTheme);
  const [transparency, setTransparency] = useState(
    initialDraft?.surfaceTransparency ?? props.initialSurfaceTransparency ?? defaultChatSurfaceTransparency,
  );
  const placement = useRef<Placement>(
    initialDraft ?? {
      focalX: initialFocalX ?? centred.focalX,
      focalY: initialFocalY ?? centred.focalY,
      zoom: initialZoom || centred.zoom,
    },
  );

  const { uri, size, isLoading, message, choose } = useEditedImage(props, placement);

  const [busy, setBusy] = useState(false);
  const isMounted = useIsMounted();
  async function confirm() {
    if (!size || busy) return;
    setBusy(true);
    try {
      const { focalX, focalY, zoom } = placement.current;
      const look = { focalX, focalY, zoom, surfaceTransparency: transparency };
      const draft = await createChatBackgroundDraft(uri, look);
      if (!isMounted()) return;
      onConfirm(draft);
      onClose();
    } catch (error) {
      if (!isMounted()) return;
      console.warn("[chat background] not prepared", { error: String(error) });
      showFeedback({ text: t("background.processFailed"), kind: "error" });
      setBusy(false);
    }
  }
  const remove = () => {
    onConfirm({ remove: true });
    onClose();
  };

  return (
    <KeyboardSafeAreaView style={{ flex: 1, backgroundColor: colors.surface }}>
      <ProductHeader
        title={t("background.title")}
        backIcon="x"
        onBack={onClose}
        right={
          props.hasBackground && (
            <ProductButton
              label={t("background.remove")}
              variant="ghost"
              compact
              action={{ disabled: busy, onPress: remove }}
            />
          )
        }
      />
      <View className="flex-1 px-5 pb-3 pt-1">
        {size ? (
          <BackgroundStage
            key={uri}
            uri={uri}
            image={size}
            placement={placement}
            transparency={transparency}
            theme={theme}
            disabled={busy}
          />
        ) : (
          <ScreenFrame>
            {() =>
              isLoading ? (
                <ActivityIndicator color={colors.accent} style={{ flex: 1 }} />
              ) : (
                <EmptyStage onPress={() => void choose()} />
              )
            }
          </ScreenFrame>
        )}
      </View>
      <View className="w-full max-w-[520px] gap-3 self-center px-5 pb-3">
        {message ? (
          <ProductText role="caption" tone="danger" accessibilityRole="alert" className="text-center">
            {message}
          </ProductText>
        ) : (
          size && (
            <ProductText role="caption" tone="muted" className="text-center">
              {t("background.hint")}
            </ProductText>
          )
        )}
        {size && (
          <SurfaceTools
            transparency={transparency}
            theme={theme}
            disabled={busy}
            onChangeTransparency={setTransparency}
            onChangeTheme={setTheme}
          />
        )}
        <View className="flex-row gap-2.5">
          <ProductButton
            label={t("background.choose")}
            icon="image"
            variant="secondary"
            action={{ disabled: busy, onPress: () => void choose() }}
          />
          <View className="flex-1">
            <PrimaryButton
              label={t("common.done")}
              busy={busy}
              disabled={!size || busy}
              onPress={() => void confirm()}
            />
          </View>
        </View>
      </View>
    </KeyboardSafeAreaView>
  );
}

/** The image on the stage: the one picked last, else the caller's draft, else the one that the server keeps. */
function useEditedImage(editor: EditorProps, placement: RefObject<Placement>) {
  const { initialDraft, backgroundRef = "", onBeforeChoose, onPickerSettled } = editor;
  const { t } = useTranslation();
  const [picked, setPicked] = useState("");
  const [pickError, setPickError] = useState("");
  const own = picked || (initialDraft?.uri ?? "");
  const chosen = useDisplayUri(own);
  const stored = useImageCache(beingChatBackgroundCache, own ? "" : backgroundRef);
  const uri = chosen || stored.uri;
  const { size, failed } = useImageSize(uri);
  const message = pickError || (failed || stored.error ? t("background.readFailed") : "");

  const choose = useRecoverableImagePicker({
    place: "background",
    visible: true,
    onPicked: (image) => {
      setPickError("");
      placement.current = centred;
      setPicked(image.uri);
    },
    onError: (failure) => setPickError(imagePickFailureText(failure, "background.readFailed")),
    onBeforeChoose,
    onPickerSettled,
  });
  const isLoading = !size && !message && (own || backgroundRef) !== "";
  return { uri, size, isLoading, message, choose };
}

function EmptyStage({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      className="flex-1 items-center justify-center gap-4 bg-ostrel-soft px-8 active:opacity-75"
    >
      <IconBadge name="image" />
      <ProductText tone="secondary" className="text-center">
        {t("background.empty")}
      </ProductText>
    </Pressable>
  );
}

type Scheme = "light" | "dark";

type SurfaceToolsProps = {
  transparency: number;
  theme: Scheme;
  disabled: boolean;
  onChangeTransparency: (transparency: number) => void;
  onChangeTheme: (theme: Scheme) => void;
};

/** How much the chat lets through of the image, and in which scheme one sees it. */
function SurfaceTools(props: SurfaceToolsProps) {
  const { transparency, theme, disabled, onChangeTransparency, onChangeTheme } = props;
  const { t } = useTranslation();
  return (
    <View>
      <View className="flex-row items-center justify-between">
        <ProductText role="label">{t("background.transparency")}</ProductText>
        <ThemeSwitch theme={theme} onChange={onChangeTheme} />
      </View>
      <AppearanceSlider
        label={t("background.transparency")}
        // In percent: Android fails on a slider's value that isn't a whole number.
        value={Math.round(transparency * 100)}
        max={100}
        step={5}
        disabled={disabled}
        onChange={(percent) => onChangeTransparency(percent / 100)}
      />
    </View>
  );
}

/** The same background behind light and dark surfaces. */
function ThemeSwitch({ theme, onChange }: { theme: Scheme; onChange: (theme: Scheme) => void }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View role="radiogroup" className="flex-row rounded-full bg-ostrel-soft p-1">
      {(["light", "dark"] as const).map((scheme) => (
        <Pressable
          key={scheme}
          accessibilityRole="radio"
          accessibilityLabel={t(`background.${scheme}Preview`)}
          aria-checked={theme === scheme}
          hitSlop={6}
          onPress={() => onChange(scheme)}
          className={`h-8 w-11 items-center justify-center rounded-full ${theme === scheme ? "bg-ostrel-surface-raised" : ""}`}
        >
          <PresentationIcon
            name={scheme === "light" ? "sun" : "moon"}
            size={15}
            color={theme === scheme ? colors.accent : colors.muted}
          />
        </Pressable>
      ))}
    </View>
  );
}
