/** Titles of the pages, each with its text of the same name in content/. */
export const PAGES = {
  about: '关于我们',
  guide: '使用指南',
  notices: '公司公告',
  'notice-new-year': '元旦放假安排',
  'notice-impostors': '谨防冒充同事的消息',
  'notice-network': '办公网络升级',
  'notice-rooms': '会议室使用约定',
  onboarding: '入职指引',
  'index/workFlow': '审批',
  'index/apply': '业务功能',
  feedback: '意见反馈',
  'feedback-received': '意见反馈',
};
export type PageName = keyof typeof PAGES;
