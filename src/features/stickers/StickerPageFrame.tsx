/*
 * Gives the sticker pages a common frame: a header with a back button, an optional hint below it
 * and then the page's content.
 */
import type { ReactNode } from "react";
import { ActivityIndicator } from "react-native";
import { useTheme } from "@/slots/theme";
import { ProductHeader, ProductPage, ProductText } from "@/ui/kit";

type StickerPageFrameProps = {
  title: string;
  hint?: string;
  backIcon?: string;
  /** True while work is running. It continues if the user leaves the page. */
  busy?: boolean;
  onBack: () => void;
  children?: ReactNode;
};

/**
 * `busy` only adds a spinner to the header. It neither blocks going back nor disables the content,
 * so pages must disable their own controls.
 */
export function StickerPageFrame({ title, hint, backIcon, busy, onBack, children }: StickerPageFrameProps) {
  const { colors } = useTheme();
  return (
    <ProductPage>
      <ProductHeader
        title={title}
        backIcon={backIcon}
        onBack={onBack}
        right={busy && <ActivityIndicator size="small" color={colors.accent} />}
      />
      {hint && (
        <ProductText role="caption" tone="secondary" className="px-5 pt-2">
          {hint}
        </ProductText>
      )}
      {children}
    </ProductPage>
  );
}
