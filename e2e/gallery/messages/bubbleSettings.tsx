/*
 * Mounts the app's real bubble background settings page inside the feedback layer and presentation
 * scope, with no sample data.
 */
import { BubbleBackgroundPage } from "@/features/settings/bubbles/BubbleBackgroundPage";
import { ProductPresentationScope } from "@/slots/seam";
import { AppFeedbackLayer } from "@/ui/feedback";

export default function Page() {
  return (
    <AppFeedbackLayer>
      <ProductPresentationScope>
        <BubbleBackgroundPage />
      </ProductPresentationScope>
    </AppFeedbackLayer>
  );
}
