import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { ProductButton, ProductText } from "@/ui/kit";

type NothingToImportProps = { text: string; onSelectAgain?: () => void };

/** In place of what was to be imported: after a restart, say, its file is gone. */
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
