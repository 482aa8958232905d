import type { ReactNode } from "react";
import { ActivityIndicator } from "react-native";
import { useGoBack } from "@/presentation/kit";
import { useTheme } from "@/presentation/theme";
import { useGrowthStore } from "@/session/growth";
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
