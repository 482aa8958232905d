export { AvatarActionsSheet } from "./AvatarActionsSheet";
export { ConfirmDialog, ConfirmDialogContent } from "./ConfirmDialog";
export type { ConfirmDialogProps } from "./ConfirmDialog";
export { FeedbackModal, KeyboardAwareModal } from "./FeedbackModal";
export { BOTTOM_SHEET_HANDLE_HEIGHT, KeyboardAwareBottomSheet } from "./KeyboardAwareBottomSheet";
export {
  NoticeContext,
  useCountedDrawer,
  useHasOpenWindow,
  useNoticeOpen,
  usePagesCovered,
  type NoticeTime,
} from "./openWindows";
export { ProductBottomSheet, sheetPanel } from "./ProductBottomSheet";
export { SheetHead } from "./SheetHead";
