export const versionAssets = {
  loading: ["正在下载…", "Downloading…"],
  retry: ["重新下载", "Download again"],
};
