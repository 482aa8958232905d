import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useClientSettings } from "@/core/settings/clientSettings";
import { ProductHeader, ProductPage, useGoBack } from "@/ui/kit";
import { useIsSaving } from "@/ui/page";
import { ImportPersonaContent } from "../import/ImportPersonaContent";
import { NewBeingContent } from "../NewBeingPage";
import { OfficialBeings } from "./OfficialBeings";
import { StartTab } from "./StartTab";

const tabs = ["official", "import", "new"] as const;
type Tab = (typeof tabs)[number];

/** Three ways to a new being: one of the characters, a document, or a blank form. */
export function BeingStartPage() {
  const { t } = useTranslation();
  const { mode, source } = useLocalSearchParams<{ mode?: string; source?: string }>();
  const goBack = useGoBack({ pathname: "/beings", params: { source } });
  const isSaving = useIsSaving("new being");
  // A user who comes back while a new being is being saved sees that being's form.
  const [chosen, choose] = useState<Tab>(isSaving ? "new" : (tabs.find((tab) => tab === mode) ?? "official"));
  const [isAnalyzing, setAnalyzing] = useState(false);
  const showsOfficial = useClientSettings(({ values }) => values.contact.showOfficialBeings !== false);
  const active = chosen === "official" && !showsOfficial ? "import" : chosen;
  const isBusy = isSaving || isAnalyzing;
  return (
    <ProductPage>
      <ProductHeader title={t("being.start.title")} onBack={isBusy ? undefined : goBack} />
      <View role="tablist" className="w-full max-w-[520px] flex-row self-center border-b border-ostrel-border px-3">
        {tabs
          .filter((tab) => tab !== "official" || showsOfficial)
          .map((tab) => (
            <StartTab
              key={tab}
              label={t(`being.start.tabs.${tab}`)}
              active={tab === active}
              disabled={isBusy}
              onPress={() => choose(tab)}
            />
          ))}
      </View>
      {active === "official" && <OfficialBeings source={source} />}
      {active === "import" && <ImportPersonaContent source={source} onAnalyzingChange={setAnalyzing} />}
      {/* What was typed stays while another tab is shown. */}
      <View className="flex-1" style={active === "new" ? undefined : { display: "none" }}>
        <NewBeingContent embedded source={source} />
      </View>
    </ProductPage>
  );
}
