export const skill = {
  deleteFailed: ["技能没有删除，请重试。", "The skill couldn't be deleted. Please try again."],
  loadFailed: ["技能加载失败，请重试。", "The skills couldn't be loaded. Please try again."],
  saveFailed: ["技能没有保存，请重试。", "The skill couldn't be saved. Please try again."],
};
