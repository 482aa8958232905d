export const compatibility = {
  exit: ["退出应用", "Exit"],
  openWebsite: ["前往下载新版", "Get the new version"],
  openWebsiteFailed: [
    "无法打开下载页面，请在浏览器中访问 {{url}}",
    "Couldn't open the download page. Visit {{url}} in your browser.",
  ],
  openWebsiteHint: ["下载页面将在浏览器中打开", "The download page opens in your browser"],
  openingWebsite: ["正在打开…", "Opening…"],
  restoreFailedMessage: [
    "暂时无法读取这台设备上的登录信息。你的数据没有丢失，请重试。",
    "Your sign-in on this device couldn't be read. Nothing is lost. Please try again.",
  ],
  restoreFailedTitle: ["无法恢复登录", "Couldn't restore your session"],
  retry: ["重试", "Try again"],
  unavailableMessage: ["请检查网络连接，然后重试。", "Check your connection and try again."],
  unavailableTitle: ["无法连接服务器", "Can't reach the server"],
  updateMessage: [
    "当前版本已停止支持，请更新到 {{minimumVersion}} 或更高版本后继续使用。",
    "This version is no longer supported. Update to {{minimumVersion}} or later to continue.",
  ],
  updateTitle: ["需要更新应用", "Time to update"],
};
