import { ChatFontSizePage } from "@/features/settings/bubbles/ChatFontSizePage";
import { AppFeedbackLayer } from "@/presentation/feedback";
import { ProductPresentationScope } from "@/presentation/seam";

export default function Page() {
  return (
    <AppFeedbackLayer>
      <ProductPresentationScope>
        <ChatFontSizePage />
      </ProductPresentationScope>
    </AppFeedbackLayer>
  );
}
