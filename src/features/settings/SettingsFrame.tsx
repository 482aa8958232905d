import type { ReactNode } from "react";
import { PageFooter, ProductHeader, ProductPage, ScrollArea } from "@/ui/kit";

type SettingsFrameProps = {
  title: string;
  onBack?: () => void;
  children: ReactNode;
  /** Stays below the scrolling content. */
  footer?: ReactNode;
};

/** The frame of the settings pages: one column that scrolls beneath its title. */
export function SettingsFrame({ title, onBack, children, footer }: SettingsFrameProps) {
  return (
    <ProductPage>
      <ProductHeader title={title} onBack={onBack} />
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[520px] gap-6 self-center px-5 pb-10 pt-2">
        {children}
      </ScrollArea>
      {footer && (
        <PageFooter plain className="w-full max-w-[520px] self-center px-5 pb-6 pt-3">
          {footer}
        </PageFooter>
      )}
    </ProductPage>
  );
}
