import { ChatFontSizePage } from "@/features/settings/bubbles/ChatFontSizePage";
import { ProductPresentationScope } from "@/slots/seam";
import { AppFeedbackLayer } from "@/ui/feedback";

export default function Page() {
  return (
    <AppFeedbackLayer>
      <ProductPresentationScope>
        <ChatFontSizePage />
      </ProductPresentationScope>
    </AppFeedbackLayer>
  );
}
