import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { usePresentationActive } from "@/slots/seam/environment";
import { PresentationIcon } from "@/slots/seam/icons";
import { Presentation, useChatLayout } from "@/slots/seam/Presentation";
import { useTheme } from "@/slots/theme";
import { KeyboardSafeAreaView, type Edge } from "../surface";
import { ProductText } from "./ProductText";
import { ScrollArea } from "./ScrollArea";

type ProductPageProps = {
  children?: ReactNode;
  scroll?: boolean;
  /** Classes of the scrolling content. */
  contentClassName?: string;
  edges?: readonly Edge[];
};

export function ProductPage({ children, scroll, contentClassName, edges }: ProductPageProps) {
  const { colors } = useTheme();
  const layout = useChatLayout(usePresentationActive());
  return (
    <KeyboardSafeAreaView edges={edges} style={[styles.page, { backgroundColor: colors.surface }, layout.canvas]}>
      <View style={StyleSheet.absoluteFill} pointerEvents="none">
        <Presentation name="Background" data={{}} />
      </View>
      {scroll ? (
        <ScrollArea style={styles.content} contentContainerClassName={contentClassName}>
          {children}
        </ScrollArea>
      ) : (
        children
      )}
    </KeyboardSafeAreaView>
  );
}

type ProductHeaderProps = {
  title: string;
  onBack?: () => void;
  backIcon?: string;
  right?: ReactNode;
  titleAlign?: "center" | "right";
  /** A font family in place of the appearance's own. */
  titleFont?: string;
};

export function ProductHeader({
  title,
  onBack,
  backIcon,
  right,
  titleAlign = "center",
  titleFont,
}: ProductHeaderProps) {
  const { t } = useTranslation();
  const isSpecial = titleAlign !== "center" || titleFont !== undefined;
  return (
    <Presentation
      name="NavigationBar"
      data={{
        title,
        Icon: PresentationIcon,
        back: onBack && { label: t(backIcon === "x" ? "common.close" : "common.back"), onPress: onBack },
        backIcon,
        trailing: right,
        titleContent: isSpecial ? (
          <ProductText
            role="title"
            accessibilityRole="header"
            numberOfLines={2}
            style={[styles.title, { textAlign: titleAlign }, titleFont ? { fontFamily: titleFont } : undefined]}
          >
            {title}
          </ProductText>
        ) : undefined,
      }}
    />
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, overflow: "hidden" },
  content: { flex: 1 },
  title: { width: "100%" },
});
