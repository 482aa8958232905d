import { useMemo, type ReactNode } from "react";
import { View } from "react-native";
import { markdownStyles } from "@/conversation/messages/markdown/markdownStyles";
import { MarkdownView } from "@/conversation/messages/markdown/MarkdownView";
import { leadsOutside, parseMarkdown } from "@/conversation/messages/markdown/parseMarkdown";
import { useTranslation } from "@/core/i18n";
import { Presentation, PresentationIcon } from "@/slots/seam";
import { useTheme, type ThemeColors } from "@/slots/theme";
import { ScrollArea, Text, useGoBack } from "@/ui/kit";
import { KeyboardSafeAreaView } from "@/ui/surface";

type AgreementPageProps = {
  content: string;
  /** Takes the address of a tapped link; false keeps it from opening outside the app. */
  onLinkPress?: (address: string) => boolean;
  children?: ReactNode;
};

/** Unlike messages, the documents also name pages of the app. */
const isDocumentLink = (url = "") => url.startsWith("/") || leadsOutside(url);

/** One document in Markdown, readable without an account. */
export function AgreementPage({ content, onLinkPress, children }: AgreementPageProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const goBack = useGoBack("/");
  const { blocks } = useMemo(() => parseMarkdown(content, undefined, { isAddress: isDocumentLink }), [content]);
  const settings = useMemo(
    () => ({ styles: agreementMarkdownStyles(colors), Text, onLinkPress }),
    [colors, onLinkPress],
  );
  return (
    <KeyboardSafeAreaView style={{ flex: 1, backgroundColor: colors.surface }}>
      <Presentation
        name="NavigationBar"
        enabled={false}
        data={{
          Icon: PresentationIcon,
          back: { label: t("auth.agreements.back"), onPress: goBack },
          backIcon: "arrow-left",
        }}
      />
      <ScrollArea showsVerticalScrollIndicator contentContainerClassName="items-center px-6 pb-12 pt-4">
        <View className="w-full max-w-[760px]">
          <MarkdownView blocks={blocks} settings={settings} />
          {children}
        </View>
      </ScrollArea>
    </KeyboardSafeAreaView>
  );
}

function agreementMarkdownStyles(colors: ThemeColors) {
  const { ink, secondary, soft, border } = colors;
  const regular = { fontFamily: "Geist_400Regular", fontWeight: "normal" } as const;
  const medium = { fontFamily: "Geist_500Medium", fontWeight: "normal" } as const;
  return markdownStyles({
    colors,
    level: "standard",
    overrides: {
      body: { ...regular, color: secondary, fontSize: 16, lineHeight: 27 },
      paragraph: { marginTop: 0, marginBottom: 12 },
      heading1: { ...regular, color: ink, fontSize: 30, lineHeight: 39, marginTop: 0, marginBottom: 18 },
      heading2: { ...medium, color: ink, fontSize: 18, lineHeight: 26, marginTop: 20, marginBottom: 8 },
      heading3: { ...medium, color: ink, fontSize: 15, lineHeight: 27, marginTop: 14, marginBottom: 6 },
      strong: { ...medium, color: ink },
      fence: { backgroundColor: soft, borderColor: border, borderWidth: 1, borderRadius: 6 },
      fence_code: { padding: 10 },
      fence_token: { color: ink, fontSize: 13, lineHeight: 20 },
    },
  });
}
