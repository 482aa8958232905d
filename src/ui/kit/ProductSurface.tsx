import { Fragment, useState, type ComponentProps, type Key, type ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import type { SurfacePresentationData } from "@/slots/builtin/types";
import { usePresentationActive } from "@/slots/seam/environment";
import { PresentationIcon } from "@/slots/seam/icons";
import { Presentation } from "@/slots/seam/Presentation";
import { useTheme } from "@/slots/theme";
import { ProductText } from "./ProductText";

type ProductSurfaceProps = ComponentProps<typeof View> &
  Pick<SurfacePresentationData, "variant" | "selected" | "outlined" | "padding">;

/** The slot paints only the background, so that no skin can change how the content is laid out. */
export function ProductSurface(props: ProductSurfaceProps) {
  const { children, style, padding, variant, selected, outlined, ...view } = props;
  const enabled = usePresentationActive();
  return (
    <View {...view} style={[style, padding !== undefined && { padding }]}>
      <View style={StyleSheet.absoluteFill} pointerEvents="none">
        <Presentation
          name="Surface"
          enabled={enabled}
          data={{ variant, selected, outlined, style: StyleSheet.absoluteFill, padding: 0 }}
        />
      </View>
      {children}
    </View>
  );
}

type ProductListGroupProps = {
  items: { key: Key; content: ReactNode; visible?: boolean }[];
  className?: string;
};

export function ProductListGroup({ items, className }: ProductListGroupProps) {
  const { colors } = useTheme();
  const shown = items.filter(({ visible }) => visible !== false);
  return (
    <ProductSurface variant="group" className={className}>
      {shown.map(({ key, content }, index) => (
        <Fragment key={key}>
          {index > 0 && <View style={{ height: 1, backgroundColor: colors.border }} />}
          {content}
        </Fragment>
      ))}
    </ProductSurface>
  );
}

type ProductDisclosureProps = { title: string; children?: ReactNode; defaultOpen?: boolean };

export function ProductDisclosure({ title, children, defaultOpen = false }: ProductDisclosureProps) {
  const [open, setOpen] = useState(defaultOpen);
  const { colors } = useTheme();
  return (
    <>
      <Pressable
        accessibilityRole="button"
        aria-expanded={open}
        onPress={() => setOpen(!open)}
        className="min-h-12 flex-row items-center justify-between gap-3 active:opacity-65"
      >
        <ProductText role="label" tone="secondary" className="shrink">
          {title}
        </ProductText>
        <PresentationIcon name={open ? "chevron-up" : "chevron-down"} size={20} color={colors.muted} />
      </Pressable>
      {open && children}
    </>
  );
}
