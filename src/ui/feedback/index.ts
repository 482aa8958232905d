export { AppFeedback } from "./AppFeedback";
export { AppFeedbackLayer } from "./AppFeedbackLayer";
