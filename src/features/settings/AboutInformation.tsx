import { useRouter } from "expo-router";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { getNativeVersionInfo } from "@/core/settings/clientIdentity";
import { useAppNavigation } from "@/session/appNavigation";
import { PresentationIcon } from "@/slots/seam";
import { SettingRow, ProductButton, ProductDisclosure, ProductListGroup, ProductText } from "@/ui/kit";
import { ProductBottomSheet, SheetHead } from "@/ui/sheets";
import { buildDetails } from "./buildDetails";
import { DebugOTASetting } from "./DebugOTASetting";

type AboutInformationProps = { visible: boolean; onClose: () => void };

export function AboutInformationModal({ visible, onClose }: AboutInformationProps) {
  const { t } = useTranslation();
  return (
    <ProductBottomSheet
      layout="content"
      visible={visible}
      maxHeight="90%"
      contentContainerClassName="w-full max-w-[520px] gap-4 self-center px-5 pb-7"
      header={
        <SheetHead title={t("settings.aboutAppTitle")} caption={t("settings.aboutAppDescription")} onClose={onClose} />
      }
      onClose={onClose}
    >
      <AboutInformationContent visible={visible} onClose={onClose} />
    </ProductBottomSheet>
  );
}

function AboutInformationContent({ visible, onClose }: AboutInformationProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { logout } = useAppNavigation();
  const opens = (address: string) => () => {
    onClose();
    router.navigate(address);
  };
  const { displayVersion } = getNativeVersionInfo(t("settings.aboutUnknown"));
  return (
    <>
      <ProductListGroup
        className="px-4"
        items={[
          {
            key: "terms",
            content: <SettingRow icon="file-text" title={t("auth.agreements.termsTitle")} onPress={opens("/terms")} />,
          },
          {
            key: "privacy",
            content: <SettingRow icon="shield" title={t("auth.agreements.privacyTitle")} onPress={opens("/privacy")} />,
          },
          {
            key: "feedback",
            content: <SettingRow icon="mail" title={t("settings.feedback")} onPress={opens("/inbox/compose")} />,
          },
        ]}
      />
      <View>
        <ProductText role="caption" tone="muted" className="px-1">
          {t("settings.version", { version: displayVersion })}
        </ProductText>
        <ProductDisclosure title={t("settings.buildDetails")}>
          <View className="gap-1 px-1 pb-2">
            {buildDetails().map(([label, value]) => (
              <View key={label} className="flex-row gap-3">
                <ProductText role="caption" tone="muted" style={{ width: 98 }}>
                  {t(label)}
                </ProductText>
                <ProductText role="caption" tone="secondary" selectable className="flex-1">
                  {value}
                </ProductText>
              </View>
            ))}
          </View>
          <SettingRow icon="layout" title={t("uiStudio.title")} onPress={opens("/settings/ui-studio")} />
        </ProductDisclosure>
      </View>
      <DebugOTASetting active={visible} />
      <ProductButton
        variant="danger-soft"
        icon="log-out"
        Icon={PresentationIcon}
        label={t("settings.logout")}
        action={{
          accessibilityLabel: t("settings.logout"),
          onPress: () => {
            onClose();
            void logout();
          },
        }}
      />
    </>
  );
}
