import { useRouter } from "expo-router";
import { useEffect } from "react";
import { useTranslation } from "@/core/i18n";
import { useStartupReady } from "@/core/startupReady";
import { uiRuntime } from "@/slots/seam";
import { AppFeedback } from "@/ui/feedback";
import { ConfirmDialog } from "@/ui/sheets";
import { skinName } from "./skinNames";
import { allowCompiles } from "./workspace/runningCode";
import { availableSkins, useSkinStore } from "./workspace/state";
import { takeOffBroken } from "./workspace/wearing";
import { refreshSkins } from "./workspace/workspace";

const clearFailure = () => useSkinStore.setState({ failureSkinId: null });

/** Watches the skin that the app wears: one that fails is taken off, and the user is told what happened. */
export function SkinRuntimeHost({ enabled }: { enabled: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const isReady = useStartupReady();
  const restoreError = useSkinStore((state) => state.restoreError);
  const failureKind = useSkinStore((state) => state.failureKind);
  const failureSkinId = useSkinStore((state) => state.failureSkinId);
  const skin = useSkinStore(({ workspace }) => availableSkins(workspace).find(({ id }) => id === failureSkinId));
  useEffect(watchForRollbacks, []);

  const isShown = enabled && isReady;
  const canRepair = failureKind === "compatibility";
  return (
    <>
      <AppFeedback
        visible={isShown && restoreError}
        message={t("skinStudio.restoreFailed")}
        actions={[
          {
            key: "retry",
            label: t("common.retry"),
            emphasis: "primary",
            onPress() {
              allowCompiles();
              refreshSkins().catch(() => undefined);
            },
          },
        ]}
        onDismiss={() => useSkinStore.setState({ restoreError: false })}
      />
      <ConfirmDialog
        visible={isShown && failureSkinId !== null}
        title={t(failureKind === "render" ? "skinStudio.renderFailureTitle" : "skinStudio.compatibilityTitle")}
        message={t(failureKind === "render" ? "skinStudio.renderFailureMessage" : "skinStudio.compatibilityMessage", {
          name: skin ? skinName(t, skin) : t("skinStudio.newName"),
        })}
        confirmLabel={t(canRepair ? "skinStudio.repair" : "common.confirm")}
        cancelLabel={t("skinStudio.later")}
        onCancel={clearFailure}
        onConfirm={() => {
          clearFailure();
          if (canRepair && failureSkinId)
            router.navigate({ pathname: "/skins/[skinId]", params: { skinId: failureSkinId } });
        }}
      />
    </>
  );
}

function watchForRollbacks(): () => void {
  let handled = uiRuntime.getState("chat")?.result;
  return uiRuntime.subscribe(() => {
    const result = uiRuntime.getState("chat")?.result;
    if (result === handled || result?.phase !== "rolled_back" || result.error?.startsWith("UI_RESET:")) return;
    handled = result;
    takeOffBroken(result.error);
  });
}
