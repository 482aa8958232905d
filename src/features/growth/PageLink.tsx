import { SettingRow, ProductSurface } from "@/ui/kit";

type PageLinkProps = { icon: string; label: string; onPress: () => void };

/** A row that leads to another page, on a surface of its own. */
export const PageLink = ({ icon, label, onPress }: PageLinkProps) => (
  <ProductSurface variant="group" className="px-4">
    <SettingRow icon={icon} title={label} onPress={onPress} />
  </ProductSurface>
);
