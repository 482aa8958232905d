import type { ReactNode } from "react";
import { ActivityIndicator } from "react-native";
import { useGrowthStore } from "@/session/growth";
import { useTheme } from "@/slots/theme";
import { useGoBack } from "@/ui/kit";
import { KeepsakeShell } from "./KeepsakeShell";

/** The frame of the pages that show growth itself. */
export function GrowthShell({ title, children }: { title: string; children?: ReactNode }) {
  const { colors } = useTheme();
  const isFirstLoad = useGrowthStore(({ loading, state }) => loading && !state);
  return (
    <KeepsakeShell title={title} onBack={useGoBack("/chat")}>
      {isFirstLoad && <ActivityIndicator color={colors.accent} />}
      {children}
    </KeepsakeShell>
  );
}
