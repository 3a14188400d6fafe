/** Whom two of the people have made for themselves, and what they have had them do. */
import type { Fields } from '../../src/core/read';

export interface Order {
  daysAgo: number;
  goal: string;
  /** Without one, the task is still waiting for it. */
  answer?: string;
}

/** The first three are what their forms would send. */
export interface Maker {
  profile: Fields & { name: string };
  character: Fields;
  assistant: Fields;
  /** What the assistant was told to remember. */
  preference: string;
  /** The oldest first. */
  orders: Order[];
}

export const MAKERS: Maker[] = [
  {
    profile: {
      name: '张伟',
      description: '带产品研发团队，习惯把事情写下来',
      gender: '男',
      birthDate: '1988-06-12',
      occupation: '产品经理',
      personality: ['理性', '乐观'],
      skills: ['写作'],
      knowledgeRange: ['科技', '咖啡'],
      goals: ['写一本书'],
      userProfile: { location: '上海', identity: '上班族', hobbies: ['跑步'], mbti: 'ENTJ' },
    },
    character: {
      name: '老顾',
      description: '创过三次业的前辈，爱反问，不说客套话',
      gender: '男',
      birthDate: '1969-10-03',
      occupation: '创业顾问',
      relationship: '导师',
      personality: ['理性', '幽默'],
      skills: ['写作', '烹饪'],
      knowledgeRange: ['科技', '旅行'],
      flaws: ['完美主义'],
    },
    assistant: {
      name: '阿策',
      description: '查资料、做对比，起草简报',
      instructions: '先给结论；数字要注明出处。',
      agentDeviceId: 'demo-desktop',
    },
    preference: '简报不超过一页，数字放在表格里',
    orders: [
      { daysAgo: 14, goal: '对比三家竞品的定价', answer: '管理层' },
      { daysAgo: 11, goal: '统计上月支付失败的原因' },
      { daysAgo: 10, goal: '起草下季度的路线图简报' },
    ],
  },
  {
    profile: {
      name: '王芳',
      description: '做界面设计，喜欢把复杂的事画简单',
      gender: '女',
      occupation: '设计师',
      personality: ['乐观', '感性'],
      skills: ['手绘', '摄影'],
      goals: ['养三只猫'],
      userProfile: {
        location: '上海',
        identity: '上班族',
        hobbies: ['阅读', '瑜伽'],
        mbti: 'ENFP',
      },
    },
    character: {
      name: '苏老师',
      description: '退休的美术老师，看稿直率，说话温和',
      gender: '女',
      occupation: '美术老师',
      relationship: '导师',
      personality: ['理性', '幽默'],
      skills: ['手绘', '写作'],
      knowledgeRange: ['设计', '电影'],
      flaws: ['健忘'],
    },
    assistant: {
      name: '设计助理',
      description: '整理评审记录，起草设计说明',
      instructions: '先给结论；不确定时先问我。',
      agentDeviceId: 'demo-desktop',
    },
    preference: '文档用短句，配图放在文字前面',
    orders: [
      { daysAgo: 12, goal: '整理上周的设计评审记录', answer: '设计组的同事' },
      { daysAgo: 9, goal: '汇总支付失败页面的用户反馈' },
      { daysAgo: 8, goal: '起草空状态插画的使用说明' },
    ],
  },
];
