/** Public groups of people from outside the company. */
import { JoinMode } from '../../../src/circle/square/records';
import type { Context } from '../../context';
import { groupsOf } from '../../groups/groups';
import { pictureOf } from '../../people/people';
import { seedPicture } from '../../seedPictures/seedPicture';
import { listingsOf } from './listings';

/** With the picture that each has for an avatar. */
const STRANGERS = {
  山野: 'forest',
  阿澈: 'lake',
  早起的鸟: 'sunrise',
  小满: 'sea',
  晚风: 'night',
  一粒沙: 'desert',
  城南旧事: 'city',
};

const { direct, approval, quiz } = JoinMode;

/** Name, way in, members, introduction, and the answer to each question. */
const GROUPS: [string, JoinMode, number, string, Record<string, string>?][] = [
  ['周末徒步小分队', direct, 7, '每周六出发，路线提前三天公布，新手友好。'],
  ['产品经理茶水间', approval, 6, '聊需求、聊取舍。申请时请写一句你在做什么。'],
  ['唐诗夜读会', quiz, 5, '每晚一首，读完再睡。', { '“床前明月光”的作者是谁？': '李白' }],
  ['咖啡研究所', direct, 6, '手冲、意式、挂耳，都可以聊。'],
  ['前端技术交流', approval, 7, '提问请附上能复现的例子。'],
  [
    '天文观星社',
    quiz,
    4,
    '天气好的晚上一起看星星。',
    { '地球的天然卫星叫什么？（两个字）': '月球', '太阳系有几颗行星？（填数字）': '8' },
  ],
  ['城市夜跑团', direct, 5, '周二、周四晚八点，五公里起步。'],
  ['独立设计师联盟', approval, 3, '分享作品，互相介绍项目。'],
  ['数学趣题俱乐部', quiz, 3, '一天一道，不许查答案。', { '7 × 8 等于多少？': '56' }],
  ['猫咪观察日记', direct, 4, '晒猫是唯一的群规。'],
  ['胶片摄影同好', approval, 2, '慢一点，再按快门。'],
  ['家常菜互助组', direct, 3, '今晚吃什么，进来问问。'],
];

export function seedSquare(context: Context): void {
  const groups = groupsOf(context);
  const strangers = Object.entries(STRANGERS).map(([nickname, picture], at) => {
    const avatar = seedPicture(context, picture);
    return context.accounts.create({ phone: String(13_700_009_001 + at), nickname, avatar }).id;
  });

  for (const [at, [name, joinMode, size, intro, answers = {}]] of GROUPS.entries()) {
    const first = at % strangers.length;
    const members = [...strangers.slice(first), ...strangers.slice(0, first)].slice(0, size);
    const [owner = ''] = members;
    const id = groups.create(name, owner);
    groups.change(id, {
      avatar: pictureOf(context.accounts, members),
      announcement: '欢迎新朋友！请友善交流，不发广告。',
    });
    for (const member of members) groups.addMember(id, member);
    const questions = Object.entries(answers).map(([content, answer]) => ({ content, answer }));
    listingsOf(context).open(id, { joinMode, intro, questions, listedBy: owner });
  }
}
