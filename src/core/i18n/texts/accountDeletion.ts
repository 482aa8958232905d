export const accountDeletion = {
  assets: [
    "共鸣余额、成长等级、奖励和已获得的外观将一并清空，无法恢复或转移。",
    "Your Resonance balance, growth level, rewards and collected appearances are removed too. They can't be restored or transferred.",
  ],
  confirm: ["永久注销", "Delete forever"],
  confirmMessage: [
    "账号和全部数据将被永久删除，此操作无法撤销。",
    "Your account and all its data will be permanently deleted. This can't be undone.",
  ],
  confirmTitle: ["确定注销账号吗？", "Delete your account?"],
  continue: ["继续注销", "Continue"],
  data: [
    "你的个人资料、伙伴、聊天记录和记忆将被永久删除。",
    "Your profile, beings, conversations and memories will be permanently deleted.",
  ],
  deleting: ["正在注销账号…", "Deleting…"],
  entryDescription: ["永久删除账号和全部数据", "Permanently, with all its data"],
  failed: ["注销失败，请稍后重试。", "Your account couldn't be deleted. Please try again later."],
  heading: ["注销前，请确认以下内容", "Before you delete your account"],
  localCleanupFailed: [
    "账号已注销，但这台设备上的部分数据未能清除。卸载应用即可彻底删除。",
    "Your account is deleted, but some data on this device couldn't be cleared. Uninstall the app to remove it.",
  ],
  password: ["登录密码", "Password"],
  passwordPlaceholder: ["输入密码以确认身份", "Enter your password to confirm"],
  registration: [
    "注销后，原手机号或邮箱可以重新注册，但不会恢复任何数据。",
    "You can sign up again with the same phone number or email, but nothing will be restored.",
  ],
  securityTitle: ["账号与安全", "Account & security"],
  title: ["注销账号", "Delete account"],
};
