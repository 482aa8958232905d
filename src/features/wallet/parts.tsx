import type { ReactNode } from "react";
import { Pressable, View } from "react-native";
import { formatInZone } from "@/core/shared/zonedDates";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductHeader, ProductPage, ProductText, ScrollArea, useGoBack } from "@/ui/kit";

/** The server counts days in this time zone, so everything that it counts per day is shown in it. */
const SERVER_ZONE = "Asia/Shanghai";

export const formatServerTime = (time: bigint, locale: string) =>
  formatInZone(time, SERVER_ZONE, locale, { month: "numeric", day: "numeric", hour: "2-digit", minute: "2-digit" });

export function WalletFrame({ title, children }: { title: string; children: ReactNode }) {
  return (
    <ProductPage>
      <ProductHeader title={title} onBack={useGoBack("/chat")} />
      <ScrollArea className="flex-1" contentContainerClassName="grow items-center px-5 pb-8 pt-2">
        <View className="w-full max-w-[600px] grow gap-5">{children}</View>
      </ScrollArea>
    </ProductPage>
  );
}

export function TextLink({ label, icon, onPress }: { label: string; icon?: string; onPress: () => void }) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      className="min-h-11 flex-row items-center gap-1 active:opacity-65"
    >
      <ProductText role="label" tone="accent">
        {label}
      </ProductText>
      {icon && <PresentationIcon name={icon} size={16} color={colors.accent} />}
    </Pressable>
  );
}

export function Section({ title, aside, children }: { title: string; aside?: ReactNode; children: ReactNode }) {
  return (
    <View className="gap-2">
      <View className="min-h-8 flex-row items-center justify-between gap-3">
        <ProductText role="label" accessibilityRole="header" className="shrink">
          {title}
        </ProductText>
        {aside}
      </View>
      {children}
    </View>
  );
}
