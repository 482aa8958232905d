export { exportKeepsakePage, keepsakeExportSupported } from "./exportKeepsakePage";
export { KeepsakeSelectionRow } from "./KeepsakeSelectionRow";
export { KeepsakeSelectionBar, KeepsakeSharePreview } from "./KeepsakeSharePreview";
export { keepsakeReference, keepsakeShareReference, parseKeepsakeReferences } from "./references";
export { useKeepsakeSelection, type KeepsakeSelection } from "./useKeepsakeSelection";
