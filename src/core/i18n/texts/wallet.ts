export const wallet = {
  balanceHint: ["和伙伴聊天、测评时使用", "Spent on chats and assessments with your beings"],
  loadMore: ["显示更多", "Show more"],
  noRecords: ["还没有领取过共鸣", "You haven't received any Resonance yet"],
  records: ["领取记录", "Received"],
  targeted: ["专用余额", "For single models"],
};
