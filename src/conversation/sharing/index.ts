export { exportKeepsakePage, keepsakeExportSupported } from "./exportKeepsakePage";
export { KeepsakeSelectionRow } from "./KeepsakeSelectionRow";
export { KeepsakeSelectionBar, KeepsakeSharePreview } from "./KeepsakeSharePreview";
export { parseKeepsakeReferences } from "./references";
export { useKeepsakeSelection, type KeepsakeSelection } from "./useKeepsakeSelection";
