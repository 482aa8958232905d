export { askServer, type Answer } from "@/session/askServer";
export { useAppActive } from "./useAppActive";
export { usePageData, type PageData, type PageQuestion } from "./usePageData";
export { usePagedData, type Page, type PagedData } from "./usePagedData";
export { useSaveAndLeave } from "./useSaveAndLeave";
