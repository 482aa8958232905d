export default {
  failed: ["成长记录暂时打不开，请稍后再试。", "Your growth couldn't be loaded. Please try again."],
  makeQuote: ["做成留念", "Make a keepsake"],
};
