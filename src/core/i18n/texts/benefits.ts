export default {
  changeAvatar: ["更换头像", "Change photo"],
  personalDetails: ["个人资料", "Personal details"],
  saveProfile: ["保存资料", "Save profile"],
};
