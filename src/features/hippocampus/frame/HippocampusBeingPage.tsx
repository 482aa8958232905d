import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductButton, ProductHeader, ProductPage, useGoBack } from "@/presentation/kit";
import { useHippocampus } from "../HippocampusNavigationProvider";
import { LoomConversation } from "../loom/LoomConversation";
import { NeuralMemoryNetwork } from "../memories/NeuralMemoryNetwork";
import { useMemoryWays } from "../memories/useMemoryWays";
import { useHippocampusPalette } from "./palette";
import { LoadFailure, Loading } from "./parts";

type HippocampusBeingPageProps = { beingId: string; name: string };

/** The home of what a being remembers, and of what the user asks to change in it. */
export function HippocampusBeingPage({ beingId, name }: HippocampusBeingPageProps) {
  const { t } = useTranslation();
  const goBack = useGoBack("/beings");
  const palette = useHippocampusPalette();
  const { view, reload } = useHippocampus();
  const { onRead, onBrowse, onEdit } = useMemoryWays(beingId);
  const { data, loadFailure } = view;
  return (
    <ProductPage>
      <ProductHeader title={t("hippocampus.ofBeing", { name })} onBack={goBack} />
      {!data && (loadFailure ? <LoadFailure text={loadFailure} onRetry={() => void reload()} /> : <Loading />)}
      {data && (
        <LoomConversation
          beingId={beingId}
          name={name}
          header={
            <View className="gap-4 pb-6">
              <NeuralMemoryNetwork
                entries={data.entries}
                total={data.entries.length}
                palette={palette}
                height={260}
                onSelect={onRead}
              />
              <View className="flex-row flex-wrap justify-center gap-2">
                <ProductButton
                  compact
                  pill
                  variant="secondary"
                  label={t("hippocampus.browse")}
                  action={{ onPress: onBrowse }}
                />
                <ProductButton
                  compact
                  pill
                  variant="secondary"
                  icon="plus"
                  label={t("hippocampus.add")}
                  action={{ onPress: () => onEdit() }}
                />
              </View>
            </View>
          }
        />
      )}
    </ProductPage>
  );
}
