import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductButton, ProductText } from "@/ui/kit";

type NothingToImportProps = { text: string; onSelectAgain?: () => void };

/** Shown when there is nothing to import, for example because the chosen file was lost in a restart. */
export function NothingToImport({ text, onSelectAgain }: NothingToImportProps) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 items-center justify-center gap-4 px-8">
      <ProductText tone="secondary" className="text-center">
        {text}
      </ProductText>
      {onSelectAgain && (
        <ProductButton label={t("import.selectAgain")} icon="upload" action={{ onPress: onSelectAgain }} />
      )}
    </View>
  );
}
