import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductOption, ProductText } from "@/ui/kit";
import { ProductBottomSheet, SheetHead } from "@/ui/sheets";

type ChoiceSheetProps<Choice extends string> = {
  visible: boolean;
  title: string;
  caption: string;
  /** The text key of each choice, in the order shown. */
  names: Record<Choice, string>;
  selected: Choice;
  /** Applies the choice at once; fails when it can't be stored. */
  onChoose: (choice: Choice) => Promise<void>;
  onClose: () => void;
};

/** Lets the user choose one of a few options, and then closes. */
export function ChoiceSheet<Choice extends string>(props: ChoiceSheetProps<Choice>) {
  const { visible, names, selected, onChoose, onClose } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <ProductBottomSheet
      layout="content"
      visible={visible}
      maxWidth={393}
      contentContainerClassName="px-5 pb-7"
      header={<SheetHead title={props.title} caption={props.caption} onClose={onClose} />}
      onClose={onClose}
    >
      <View role="radiogroup" className="gap-2.5">
        {(Object.keys(names) as Choice[]).map((choice) => (
          <ProductOption
            key={choice}
            variant="card"
            label={t(names[choice])}
            selected={choice === selected}
            // A choice that couldn't be stored holds until the app ends; the sheet stays, so that it can be tried again.
            action={{ onPress: () => void onChoose(choice).then(onClose, () => undefined) }}
          >
            <View className="min-h-9 flex-row items-center justify-between gap-3 px-1">
              <ProductText role="label" tone={choice === selected ? "accent" : "ink"} className="shrink">
                {t(names[choice])}
              </ProductText>
              {choice === selected && <PresentationIcon name="check" size={18} color={colors.accent} />}
            </View>
          </ProductOption>
        ))}
      </View>
    </ProductBottomSheet>
  );
}
