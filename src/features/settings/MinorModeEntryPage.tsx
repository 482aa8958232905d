import { BrandPrelude } from "@/ui/brand/BrandPrelude";

/** The background while the app asks whether the user is a minor. */
export const MinorModeEntryPage = () => <BrandPrelude mode="loading" loadingContent={null} />;
