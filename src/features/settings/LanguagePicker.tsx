import { useTranslation, type LanguageMode } from "@/core/i18n";
import { useLanguageSetting } from "@/core/i18n/LanguageProvider";
import { ChoiceSheet } from "@/ui/pickers/ChoiceSheet";

export const languageNames: Record<LanguageMode, string> = {
  system: "language.system",
  "zh-CN": "language.simplifiedChinese",
  en: "language.english",
};

export function LanguagePicker({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const { mode, setMode } = useLanguageSetting();
  return (
    <ChoiceSheet
      visible={visible}
      title={t("settings.languagePickerTitle")}
      caption={t("settings.languagePickerDescription")}
      names={languageNames}
      selected={mode}
      onChoose={setMode}
      onClose={onClose}
    />
  );
}
