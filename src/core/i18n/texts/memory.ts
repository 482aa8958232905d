export const memory = {
  edit: ["编辑记忆", "Edit memory"],
  loadFailed: ["暂时无法载入记忆，请稍后再试。", "The memories couldn't be loaded. Please try again."],
  notFound: ["这条记忆已经不在了。", "This memory is no longer there."],
  deletedMeanwhile: [
    "这条记忆刚刚在别处被删除了。你的文字还在：再次保存，就会成为一条新的记忆。",
    "This memory has just been deleted elsewhere. Your text is still here: save again to keep it as a new one.",
  ],
  onlyForConversation: ["只用在你们的相处里", "Only for the time you spend together"],
  content: ["记忆内容", "What to remember"],
  contentPlaceholder: ["想让 {{name}} 记住什么？", "What should {{name}} remember?"],
  editableHint: ["你随时可以修改或删除。", "You can change or delete it at any time."],
};
