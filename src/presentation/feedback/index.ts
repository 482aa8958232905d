export { AppFeedback } from "./AppFeedback";
export { AppFeedbackLayer } from "./AppFeedbackLayer";
export { FeedbackBubble } from "./FeedbackBubble";
export { FeedbackLayer } from "./FeedbackLayer";
