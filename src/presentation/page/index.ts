export { useAppActive } from "./useAppActive";
export { useDeletion } from "./useDeletion";
export { useInFront } from "./useInFront";
export { usePageData, type PageData, type PageQuestion } from "./usePageData";
export { usePagedData, type Page, type PagedData } from "./usePagedData";
export { useSaveAndLeave } from "./useSaveAndLeave";
