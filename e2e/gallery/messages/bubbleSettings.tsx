import { AppFeedbackLayer } from "@/presentation/feedback";
import { ProductPresentationScope } from "@/presentation/seam";
import { BubbleBackgroundPage } from "@/settings/bubbles/BubbleBackgroundPage";

export default function Page() {
  return (
    <AppFeedbackLayer>
      <ProductPresentationScope>
        <BubbleBackgroundPage />
      </ProductPresentationScope>
    </AppFeedbackLayer>
  );
}
