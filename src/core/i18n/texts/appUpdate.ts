export const appUpdate = {
  applying: ["正在重启以完成更新", "Restarting to finish"],
  cachedHint: [
    "已下载过的内容不会重复下载，实际用量可能更少。",
    "What is already on this phone isn't loaded again, so it may be less.",
  ],
  checking: ["正在检查更新", "Checking for updates"],
  consentMessage: [
    "有新版本需要安装，最多下载 {{size}} MB。",
    "A new version needs to be installed. The download is {{size}} MB at most.",
  ],
  deferred: ["已暂缓更新", "Update put off"],
  downloadAndContinue: ["下载并继续", "Download and continue"],
  downloadError: [
    "更新没能下载完成。请检查网络连接，然后重试。",
    "The update couldn't be downloaded. Check your connection and try again.",
  ],
  downloadProgress: ["下载进度", "Download progress"],
  downloadedUnknownTotal: ["已下载 {{downloaded}}", "{{downloaded}} downloaded"],
  downloading: ["正在下载更新", "Downloading the update"],
  failedTitle: ["更新未完成", "The update isn't finished"],
  measuringSpeed: ["正在测速…", "Measuring speed…"],
  notNow: ["暂不更新，退出应用", "Not now, close the app"],
  preparing: ["正在计算下载大小", "Working out the download size"],
  reloadError: [
    "更新已下载，但应用没能重启。请重试。",
    "The update is ready, but the app couldn't restart. Try again.",
  ],
  reloadStalledError: [
    "重启时间比平时久。你也可以关闭应用后重新打开。",
    "Restarting takes longer than usual. You can also close the app and open it again.",
  ],
  resourceProgress: ["正在下载更新内容", "Loading the update's files"],
  retry: ["重试", "Try again"],
  sizeError: [
    "暂时无法确定下载大小。请检查网络连接，然后重试。",
    "The download size couldn't be worked out. Check your connection and try again.",
  ],
  speed: ["速度 {{speed}}", "{{speed}}"],
  speedUnavailable: ["速度未知", "Speed unknown"],
  totalUnknown: ["总大小未知", "Total size unknown"],
};
