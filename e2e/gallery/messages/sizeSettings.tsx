import { AppFeedbackLayer } from "@/presentation/feedback";
import { ProductPresentationScope } from "@/presentation/seam";
import { ChatFontSizePage } from "@/settings/bubbles/ChatFontSizePage";

export default function Page() {
  return (
    <AppFeedbackLayer>
      <ProductPresentationScope>
        <ChatFontSizePage />
      </ProductPresentationScope>
    </AppFeedbackLayer>
  );
}
