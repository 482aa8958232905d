import { useRouter } from "expo-router";
import { useTranslation } from "@/core/i18n";
import { SettingRow, ProductListGroup, ProductSurface, useGoBack, UserAccountOverview } from "@/ui/kit";
import { SettingsFrame } from "./SettingsFrame";

export function AccountSecurityPage() {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/settings");
  return (
    <SettingsFrame title={t("accountDeletion.securityTitle")} onBack={goBack}>
      <ProductSurface className="px-4 py-1">
        <UserAccountOverview />
      </ProductSurface>
      <ProductListGroup
        className="px-4"
        items={[
          {
            key: "deletion",
            content: (
              <SettingRow
                icon="user-x"
                title={t("accountDeletion.title")}
                description={t("accountDeletion.entryDescription")}
                onPress={() => router.navigate("/settings/delete-account")}
              />
            ),
          },
        ]}
      />
    </SettingsFrame>
  );
}
