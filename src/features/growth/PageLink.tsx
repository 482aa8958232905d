import { ProductRow, ProductSurface } from "@/presentation/kit";
import { PresentationIcon } from "@/presentation/seam";
import { useTheme } from "@/presentation/theme";

type PageLinkProps = { icon: string; label: string; onPress: () => void };

/** A row that leads to another page. */
export function PageLink({ icon, label, onPress }: PageLinkProps) {
  const { colors } = useTheme();
  return (
    <ProductSurface variant="group" className="px-4">
      <ProductRow
        title={label}
        icon={icon}
        Icon={PresentationIcon}
        trailing={<PresentationIcon name="chevron-right" size={18} color={colors.muted} />}
        action={{ accessibilityLabel: label, onPress }}
      />
    </ProductSurface>
  );
}
