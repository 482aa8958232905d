/*
 * Passes a setting's texts on to ProductRow and adds a chevron; onPress is kept out of the spread
 * and travels only inside action.
 */
import { ProductRow } from "@/presentation/kit";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

type SettingRowProps = {
  icon: string;
  title: string;
  description?: string;
  value?: string;
  /**
   * When left out, action is undefined too.
   */
  onPress?: () => void;
};

/** A row that leads somewhere. */
export function SettingRow({ onPress, ...row }: SettingRowProps) {
  const { colors } = useTheme();
  return (
    <ProductRow
      {...row}
      Icon={PresentationIcon}
      trailing={<PresentationIcon name="chevron-right" size={18} color={colors.muted} />}
      action={onPress && { accessibilityRole: "button", accessibilityLabel: row.title, onPress }}
    />
  );
}
