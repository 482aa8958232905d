export default {
  multiSelect: ["多选", "Select more"],
  voicePlay: ["播放语音", "Play voice message"],
};
