/*
 * Wraps a one-line label in the shared option control. The caller holds the selection: a press
 * only calls `onPress`, and `selected` sets the text's tone as well as the option's state.
 */
import { ProductOption } from "./controls";
import { ProductText } from "./ProductText";

type ChoiceChipProps = { label: string; selected: boolean; disabled?: boolean; onPress: () => void };

/** One of several choices in a row, such as a filter. */
export const ChoiceChip = ({ label, selected, disabled, onPress }: ChoiceChipProps) => (
  <ProductOption
    variant="chip"
    label={label}
    selected={selected}
    action={{ accessibilityRole: "button", accessibilityLabel: label, disabled, onPress }}
  >
    <ProductText role="label" tone={selected ? "accent" : "secondary"} numberOfLines={1}>
      {label}
    </ProductText>
  </ProductOption>
);
