export default {
  album: ["相册", "Albums"],
  background: ["背景", "Backgrounds"],
  bubble: ["气泡", "Bubbles"],
  cover: ["封面", "Covers"],
  failed: ["成长记录暂时打不开，请稍后再试。", "Your growth couldn't be loaded. Please try again."],
  frame: ["头像框", "Frames"],
  makeQuote: ["做成留念", "Make a keepsake"],
  quote: ["语录", "Quotes"],
  recap: ["回顾", "Recaps"],
  theme: ["主题", "Themes"],
};
