/** What the character form offers, and its words for a persona and for the user's own profile. */

export const TAG_LISTS = [
  {
    field: 'personality',
    title: { persona: '性格特征', user: '你的性格特征' },
    presets: ['内向', '外向', '幽默', '敏感', '理性', '感性', '乐观', '悲观'],
  },
  {
    field: 'skills',
    title: { persona: '技能', user: '你的技能' },
    presets: ['Figma', '手绘', 'Python', '写作', '摄影', '烹饪'],
  },
  {
    field: 'knowledgeRange',
    title: { persona: '知识范围', user: '你的知识范围' },
    presets: ['设计', '音乐', '咖啡', '电影', '科技', '旅行'],
  },
  {
    field: 'goals',
    title: { persona: '目标', user: '你的人生目标' },
    presets: ['成为独立设计师', '养三只猫', '环游世界', '写一本书'],
  },
  {
    field: 'flaws',
    title: { persona: '缺点', user: '你的缺点' },
    presets: ['拖延症', '社恐', '容易焦虑', '完美主义', '健忘'],
  },
] as const;

export const HOBBIES = ['阅读', '跑步', '游戏', '旅游', '美食', '篮球', '游泳', '瑜伽'];
export const TRAITS = ['内向', '外向', '乐观', '悲观', '理性', '感性', '独立', '依赖'];

/** In the rows of their sheet. */
export const MBTI_TYPES = [
  ['INTJ', 'INTP', 'ENTJ', 'ENTP'],
  ['INFJ', 'INFP', 'ENFJ', 'ENFP'],
  ['ISTJ', 'ISFJ', 'ESTJ', 'ESFJ'],
  ['ISTP', 'ISFP', 'ESTP', 'ESFP'],
];

export type Variant = keyof typeof WORDS;

export const WORDS = {
  persona: {
    name: '名称 *',
    noName: '请输入人物名称',
    description: '简介',
    lifestyle: '生活方式',
    portrait: '用户画像',
    portraitHint: '你是怎样的人？为虚拟人格提供关于你的背景信息',
    portraitName: '你的姓名',
  },
  user: {
    name: '你的名称 *',
    noName: '请输入你的名称',
    description: '个人简介',
    lifestyle: '你的生活方式',
    portrait: '详细画像',
    portraitHint: '更多关于你的信息，帮助虚拟人格深入了解你',
    portraitName: '你的真实姓名',
  },
};
