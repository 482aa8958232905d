import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { ChoiceSheet } from "./ChoiceSheet";

const themeNames = { system: "settings.themeSystem", light: "settings.themeLight", dark: "settings.themeDark" };

export function ThemePicker({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const { mode, setMode } = useTheme();
  return (
    <ChoiceSheet
      visible={visible}
      title={t("settings.themePickerTitle")}
      caption={t("settings.themePickerDescription")}
      names={themeNames}
      selected={mode}
      onChoose={setMode}
      onClose={onClose}
    />
  );
}
