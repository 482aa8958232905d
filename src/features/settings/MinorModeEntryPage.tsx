import { BrandPrelude } from "@/ui/brand/BrandPrelude";

/** Stands behind the question whether the user is a minor. */
export const MinorModeEntryPage = () => <BrandPrelude mode="loading" loadingContent={null} />;
