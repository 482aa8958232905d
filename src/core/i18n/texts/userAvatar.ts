export const userAvatar = {
  entryAction: ["添加", "Add"],
  entryTitle: ["我的头像", "Your photo"],
  entryUpdated: ["更换", "Change"],
  openSettings: ["打开个人设置", "Open your profile settings"],
};
