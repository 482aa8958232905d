import type { ReactNode } from "react";
import { ActivityIndicator } from "react-native";
import { useGrowthStore } from "@/session/account/growth";
import { useTheme } from "@/slots/theme";
import { useGoBack } from "@/ui/kit";
import { KeepsakeShell } from "./KeepsakeShell";

/** The frame of the pages about levels. Their content shows once the growth state is loaded. */
export function GrowthShell({ title, children }: { title: string; children?: ReactNode }) {
  const { colors } = useTheme();
  const { state, error } = useGrowthStore();
  return (
    <KeepsakeShell title={title} onBack={useGoBack("/chat")}>
      {state ? children : !error && <ActivityIndicator color={colors.accent} />}
    </KeepsakeShell>
  );
}
