export { AppFeedback } from "./AppFeedback";
export { AppFeedbackLayer } from "./AppFeedbackLayer";
export { FeedbackBubble, type FeedbackAppearance } from "./FeedbackBubble";
export { FeedbackLayer } from "./FeedbackLayer";
