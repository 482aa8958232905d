import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { usePageLeft } from "@/core/navigation/usePageLeft";
import { LoadFailure, ProductButton, ProductHeader, ProductPage, SegmentedControl, useGoBack } from "@/ui/kit";
import type { HippocampusTab } from "../hippocampus";
import { useFreshHippocampus } from "../HippocampusNavigationProvider";
import { LoomConversation } from "../loom/LoomConversation";
import { NeuralMemoryNetwork } from "../memories/NeuralMemoryNetwork";
import { useMemoryWays } from "../memories/useMemoryWays";
import { PersonalityTab } from "../personality/PersonalityTab";
import { useHippocampusPalette } from "./palette";
import { Loading } from "./parts";

const TABS: HippocampusTab[] = ["loom", "personality"];

type HippocampusBeingPageProps = { beingId: string; name: string; initialTab: HippocampusTab };

/** Shows a being's memory and personality, and the conversation in which the user asks for changes to them. */
export function HippocampusBeingPage({ beingId, name, initialTab }: HippocampusBeingPageProps) {
  const { t } = useTranslation();
  const goBack = useGoBack("/beings");
  const palette = useHippocampusPalette();
  const { view, reload, endVisit } = useFreshHippocampus();
  usePageLeft(endVisit);
  const { onRead, onBrowse, onEdit } = useMemoryWays(
    beingId,
    initialTab === "personality" ? "personality" : "memories",
  );
  const { data, loadFailure } = view;
  const [tab, setTab] = useState(initialTab);
  return (
    <ProductPage>
      <ProductHeader title={name} onBack={goBack} />
      <View className="w-full max-w-[680px] self-center px-5 pb-1 pt-1">
        <SegmentedControl
          value={tab}
          options={TABS.map((value) => ({ value, label: t(`hippocampus.tabs.${value}`) }))}
          onChange={setTab}
        />
      </View>
      {!data && (loadFailure ? <LoadFailure text={loadFailure} onRetry={() => void reload()} /> : <Loading />)}
      {data && tab === "personality" && <PersonalityTab beingId={beingId} name={name} />}
      {data && tab === "loom" && (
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
