export default {
  retryMedia: ["加载失败，点击重试", "Couldn't load. Tap to retry"],
  user: ["用户", "User"],
};
