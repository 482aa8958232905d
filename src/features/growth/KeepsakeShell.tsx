import { useEffect, type ReactNode } from "react";
import { View } from "react-native";
import { useGrowthStore } from "@/session/growth";
import { LoadFailure, PageFooter, ProductHeader, ProductPage, ProductText, ScrollArea } from "@/ui/kit";
import { useOnReconnect } from "@/ui/media/useOnReconnect";

type KeepsakeShellProps = {
  title: string;
  /** No way back without it. */
  onBack?: () => void;
  right?: ReactNode;
  footer?: ReactNode;
  /** Another step begins at its top. */
  step?: string;
  /** What the page itself couldn't do, and the way to try again, if there is one. */
  failure?: string;
  onRetry?: () => void;
  children?: ReactNode;
};

/** The frame of keepsakes, and of growth around them: the newest state, and its failure with the way to try again. */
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

/** A broken line fails both at once: that is said once, and tried again with one press. */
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
