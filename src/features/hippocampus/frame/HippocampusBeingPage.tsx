import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductButton, ProductHeader, ProductPage, ProductText, ScrollArea, useGoBack } from "@/presentation/kit";
import { useHippocampus } from "../HippocampusNavigationProvider";
import { NeuralMemoryNetwork } from "../memories/NeuralMemoryNetwork";
import { useMemoryWays } from "../memories/useMemoryWays";
import { useHippocampusPalette } from "./palette";
import { LoadFailure, Loading } from "./parts";

export type HippocampusTab = "loom" | "personality";

type HippocampusBeingPageProps = { beingId: string; name: string; initialTab: HippocampusTab };

/** The home of what a being remembers. */
export function HippocampusBeingPage({ beingId, name }: HippocampusBeingPageProps) {
  const { t } = useTranslation();
  const goBack = useGoBack("/beings");
  const palette = useHippocampusPalette();
  const { view, reload } = useHippocampus();
  const ways = useMemoryWays(beingId);
  const { data } = view;
  return (
    <ProductPage>
      <ProductHeader title={t("hippocampus.ofBeing", { name })} onBack={goBack} />
      {!data &&
        (view.loadFailure ? <LoadFailure text={view.loadFailure} onRetry={() => void reload()} /> : <Loading />)}
      {data && (
        <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[680px] gap-5 self-center px-5 pb-8">
          <NeuralMemoryNetwork
            entries={data.entries}
            total={data.entries.length}
            palette={palette}
            height={300}
            onSelect={ways.onRead}
          />
          <ProductText tone="secondary" className="text-center">
            {t("hippocampus.subtitle")}
          </ProductText>
          <View className="gap-2">
            <ProductButton label={t("hippocampus.browse")} action={{ onPress: ways.onBrowse }} />
            <ProductButton
              variant="secondary"
              icon="plus"
              label={t("hippocampus.add")}
              action={{ onPress: () => ways.onEdit() }}
            />
          </View>
        </ScrollArea>
      )}
    </ProductPage>
  );
}
