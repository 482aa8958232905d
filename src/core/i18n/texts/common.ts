export default {
  back: ["返回", "Back"],
  cancel: ["取消", "Cancel"],
  retry: ["重试", "Retry"],
};
