export { ConfirmDialog, ConfirmDialogContent } from "./ConfirmDialog";
export type { ConfirmDialogCheckbox, ConfirmDialogContentProps, ConfirmDialogProps } from "./ConfirmDialog";
export { FeedbackModal, KeyboardAwareModal, type FeedbackModalProps } from "./FeedbackModal";
export {
  BOTTOM_SHEET_HANDLE_HEIGHT,
  KeyboardAwareBottomSheet,
  type BottomSheetProps,
} from "./KeyboardAwareBottomSheet";
export { ProductBottomSheet, sheetPanel } from "./ProductBottomSheet";
export { SheetHead } from "./SheetHead";
