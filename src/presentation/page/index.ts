export { useAppActive } from "./useAppActive";
export { useDeletion } from "./useDeletion";
export { useInFront } from "./useInFront";
export { usePageData, type PageData } from "./usePageData";
export { usePagedData } from "./usePagedData";
export { useSaveAndLeave } from "./useSaveAndLeave";
