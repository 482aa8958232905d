import { useEffect, type ReactNode } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PageFooter, PrimaryButton, ProductHeader, ProductPage, ProductText, ScrollArea } from "@/presentation/kit";
import { useGrowthStore } from "@/session/growth";

type KeepsakeShellProps = {
  title: string;
  /** No way back without it. */
  onBack?: () => void;
  right?: ReactNode;
  footer?: ReactNode;
  /** Another step begins at its top. */
  step?: string;
  children?: ReactNode;
};

/** The frame of keepsakes, and of growth around them: the newest state, and its failure with the way to try again. */
export function KeepsakeShell({ title, onBack, right, footer, step, children }: KeepsakeShellProps) {
  useEffect(() => void useGrowthStore.getState().refresh(), []);
  return (
    <ProductPage>
      <ProductHeader title={title} onBack={onBack} right={right} />
      <ScrollArea key={step} className="flex-1" contentContainerClassName="grow items-center px-5 pb-8 pt-2">
        <View className="w-full max-w-[640px] grow gap-4">
          <RefreshFailure />
          {children}
        </View>
      </ScrollArea>
      {footer && (
        <PageFooter className="items-center">
          <View className="w-full max-w-[640px] gap-2">{footer}</View>
        </PageFooter>
      )}
    </ProductPage>
  );
}

function RefreshFailure() {
  const { t } = useTranslation();
  const error = useGrowthStore((store) => store.error);
  const refresh = useGrowthStore((store) => store.refresh);
  if (!error) return null;
  return (
    <View className="gap-2">
      <ProductText tone="danger" aria-live="polite">
        {error}
      </ProductText>
      <PrimaryButton label={t("growth.retry")} onPress={() => void refresh()} />
    </View>
  );
}
