import { BubbleBackgroundPage } from "@/features/settings/bubbles/BubbleBackgroundPage";
import { AppFeedbackLayer } from "@/presentation/feedback";
import { ProductPresentationScope } from "@/presentation/seam";

export default function Page() {
  return (
    <AppFeedbackLayer>
      <ProductPresentationScope>
        <BubbleBackgroundPage />
      </ProductPresentationScope>
    </AppFeedbackLayer>
  );
}
