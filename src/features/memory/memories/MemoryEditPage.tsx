import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { memoriesOf } from "@/core/navigation/addresses";
import { useParameter } from "@/core/navigation/useParameter";
import { codePointCount, isolated } from "@/core/shared/text";
import { useKeyboardVisible } from "@/platform/keyboard";
import { useTheme } from "@/slots/theme";
import {
  LoadFailure,
  PageFooter,
  ProductButton,
  ProductHeader,
  ProductPage,
  ProductSurface,
  ProductText,
  TextInput,
  useGoBack,
} from "@/ui/kit";
import { UnsavedDialog, useForm, usePageData } from "@/ui/page";
import { useHippocampusPalette, useTitleFont } from "../frame/palette";
import { Loading, useBeingName } from "../frame/parts";
import { saveMemory } from "./saveMemory";

/** Where a memory is written, or written anew. */
export function MemoryEditPage() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const palette = useHippocampusPalette();
  const beingId = useParameter("beingId");
  const memoryId = useParameter("memoryId");
  const name = useBeingName(beingId);
  const goBack = useGoBack(memoriesOf(beingId));
  const memory = usePageData({
    key: ["hippocampus", "memory", beingId, memoryId],
    async load(client) {
      if (!memoryId) return null;
      return (await client.getHippocampusEntry({ beingId, kind: "editable", entryId: memoryId })).entry ?? null;
    },
    failureKey: "errors.operations.loadMemoryFailed",
    isKept: true,
  });
  // From here on the form keeps the user's text, even if the memory changes or is deleted elsewhere.
  const [stored, setStored] = useState(memoryId ? undefined : "");
  const [isGone, setGone] = useState(false);
  if (stored === undefined && memory.data) setStored(memory.data.content);
  const form = useForm({ about: ["memory", beingId, memoryId], stored: { text: stored ?? "" }, goBack });
  const { isSaving, failure } = form;
  const { text } = form.draft;
  const content = text.trim();
  const titleFont = useTitleFont();
  // On small phones the keyboard leaves little room, so other elements are hidden.
  const isTyping = useKeyboardVisible();

  const store = async () => {
    // A memory that the user has only read isn't saved, because that would overwrite later changes.
    if (!form.isChanged && !isGone) return goBack();
    await form.save(
      (client) =>
        saveMemory(client, { beingId, content, memoryId: isGone ? undefined : memoryId }, () => setGone(true)),
      "errors.operations.saveMemoryFailed",
    );
  };

  return (
    <ProductPage>
      <ProductHeader title={t(memoryId ? "memory.edit" : "hippocampus.add")} titleFont={titleFont} onBack={goBack} />
      {stored === undefined ? (
        memory.isLoading ? (
          <Loading />
        ) : (
          <LoadFailure text={memory.failure || t("memory.notFound")} onRetry={memory.reload} />
        )
      ) : (
        <View className="w-full max-w-[680px] flex-1 gap-3 self-center px-5 pb-4">
          {!isTyping && (
            <View className="flex-row items-center gap-2 px-1">
              <View className="size-1.5 rounded-full" style={{ backgroundColor: palette.warm }} />
              <ProductText role="caption" tone="secondary" className="shrink">
                {`${isolated(name)} · ${t("memory.onlyForConversation")}`}
              </ProductText>
            </View>
          )}
          <ProductSurface className="flex-1 gap-2 p-4">
            <ProductText role="caption" tone="muted">
              {t("memory.content")}
            </ProductText>
            <TextInput
              multiline
              autoFocus={!memoryId}
              accessibilityLabel={t("memory.content")}
              placeholder={t("memory.contentPlaceholder", { name })}
              placeholderTextColor={colors.muted}
              cursorColor={colors.accent}
              editable={!isSaving}
              value={text}
              onChangeText={(text) => form.change({ text })}
              textAlignVertical="top"
              className="font-geist"
              style={{ flex: 1, color: colors.ink, fontSize: 17, lineHeight: 28 }}
            />
          </ProductSurface>
          <View className="flex-row justify-between gap-4 px-1">
            <ProductText role="caption" tone="muted" className="shrink">
              {!isTyping && t("memory.editableHint")}
            </ProductText>
            <ProductText role="caption" tone="muted">
              {t("hippocampus.characters", { count: codePointCount(text) })}
            </ProductText>
          </View>
          {(isGone || failure !== "") && (
            <ProductText role="caption" tone="danger" aria-live="polite" className="px-1">
              {isGone ? t("memory.deletedMeanwhile") : failure}
            </ProductText>
          )}
          <PageFooter plain>
            <ProductButton
              icon="check"
              busy={isSaving}
              label={t("common.save")}
              action={{ disabled: isSaving || content === "", onPress: () => void store() }}
            />
          </PageFooter>
        </View>
      )}
      <UnsavedDialog {...form.question} canSave={content !== ""} onSave={() => void store()} />
    </ProductPage>
  );
}
