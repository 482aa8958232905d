import { ProductText } from "@/ui/kit";

/** What went wrong, below the fields. It can be selected: it may hold the codes that support asks for. */
export function FormError({ text }: { text: string }) {
  if (!text) return null;
  return (
    <ProductText selectable accessibilityRole="alert" tone="accent" style={{ fontSize: 14, lineHeight: 21 }}>
      {text}
    </ProductText>
  );
}
