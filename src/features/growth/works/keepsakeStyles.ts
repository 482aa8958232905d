import type { ChatKeepsake, GrowthAsset } from "@/core/rpc/gen/companion/v1/companion_pb";

type KeepsakeStyle = Pick<ChatKeepsake, "kind" | "layoutAssetKey" | "coverAssetKey">;
type Style = Pick<GrowthAsset, "id" | "kind" | "keepsakeKind">;

export const MAX_MATERIALS = 50;

/** The kind of work that a style makes. */
export const workKindOf = ({ kind, keepsakeKind }: Style): string => (kind === "cover" ? keepsakeKind : kind);

const fits = (styles: readonly Style[], key: string, kind: string, isCover: boolean) =>
  styles.some((style) => style.id === key && (style.kind === "cover") === isCover && workKindOf(style) === kind);

export function isStyleValid(styles: readonly Style[], { kind, layoutAssetKey, coverAssetKey }: KeepsakeStyle) {
  return (
    (layoutAssetKey !== "" || coverAssetKey !== "") &&
    (layoutAssetKey === "" || fits(styles, layoutAssetKey, kind, false)) &&
    (coverAssetKey === "" || fits(styles, coverAssetKey, kind, true))
  );
}

/**
 * Applies a style. A cover stays with a new layout, and a layout with a new cover, if both are for the same kind of
 * work.
 */
export function withStyle(styles: readonly Style[], work: KeepsakeStyle, style: Style): KeepsakeStyle {
  const kind = workKindOf(style);
  const isCover = style.kind === "cover";
  const other = isCover ? work.layoutAssetKey : work.coverAssetKey;
  const kept = fits(styles, other, kind, !isCover) ? other : "";
  return isCover
    ? { kind, coverAssetKey: style.id, layoutAssetKey: kept }
    : { kind, layoutAssetKey: style.id, coverAssetKey: kept };
}

/** How a new work begins; undefined when the asked style isn't there. */
export function defaultStyle(styles: readonly Style[], asked = ""): KeepsakeStyle | undefined {
  const style = asked
    ? styles.find(({ id }) => id === asked)
    : (styles.find(({ kind }) => kind === "quote") ?? styles[0]);
  return style && withStyle([], { kind: "", layoutAssetKey: "", coverAssetKey: "" }, style);
}
