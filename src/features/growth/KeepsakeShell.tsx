import { useEffect, type ReactNode } from "react";
import { View } from "react-native";
import { useGrowthStore } from "@/session/account/growth";
import { LoadFailure, PageFooter, ProductHeader, ProductPage, ProductText, ScrollArea } from "@/ui/kit";
import { useOnReconnect } from "@/ui/media/useOnReconnect";

type KeepsakeShellProps = {
  title: string;
  /** Without it there is no back button. */
  onBack?: () => void;
  right?: ReactNode;
  footer?: ReactNode;
  /** Changing it scrolls back to the top. */
  step?: string;
  /** Why an action of the page itself failed. `onRetry` repeats the action, if it can be repeated. */
  failure?: string;
  onRetry?: () => void;
  children?: ReactNode;
};

/**
 * The frame of the pages about keepsakes and levels. It refreshes the growth state, and shows failures with a way to
 * retry.
 */
export function KeepsakeShell(props: KeepsakeShellProps) {
  const { title, onBack, right, footer, step, failure = "", onRetry, children } = props;
  useEffect(() => void useGrowthStore.getState().refresh(), []);
  return (
    <ProductPage>
      <ProductHeader title={title} onBack={onBack} right={right} />
      <ScrollArea key={step} className="flex-1" contentContainerClassName="grow items-center px-5 pb-8 pt-2">
        <View className="w-full max-w-[640px] grow gap-4">
          <Failure text={failure} inline={Boolean(children)} onRetry={onRetry} />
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

/** A lost connection causes both failures at once: shows one text, and one press retries both. */
function Failure({ text, inline, onRetry }: { text: string; inline: boolean; onRetry?: () => void }) {
  const error = useGrowthStore((store) => store.error);
  const refresh = useGrowthStore((store) => store.refresh);
  const retry = () => {
    if (error) void refresh();
    if (text) onRetry?.();
  };
  useOnReconnect(Boolean(text || error), retry);
  if (error || onRetry) return <LoadFailure inline={inline} text={text || error} onRetry={retry} />;
  return text ? (
    <ProductText tone="danger" aria-live="polite">
      {text}
    </ProductText>
  ) : null;
}
