/*
 * Fills the feed with sample posts through the same `publish`, `like` and `comment` that real
 * requests use, so the notifications arise along the way. People are written as nicknames and
 * looked up among the given accounts.
 */
import { HOUR } from '../../../src/core/time/durations';
import type { Account, Context } from '../../context';
import { seedPicture } from '../../seedPictures/seedPicture';
import { postsOf } from './posts';

/**
 * `by`, `likes` and both names in a comment are nicknames and must match those of the accounts.
 * `pictures` holds names for `seedPicture`.
 */
interface SeededPost {
  by: string;
  hoursAgo: number;
  content: string;
  pictures?: string[];
  likes?: string[];
  /** Who, what, and whom it answers. */
  comments?: [string, string, string?][];
}

/** The oldest first. */
const POSTS: SeededPost[] = [
  {
    by: '刘洋',
    hoursAgo: 98,
    content: '删掉了八百行代码，测试全绿。今天是个好日子。',
    likes: ['李娜', '张伟'],
  },
  {
    by: '张伟',
    hoursAgo: 51,
    content: '新版本顺利上线，谢谢每一位。下班路上的城市格外好看。',
    pictures: ['city'],
    likes: ['李娜', '王芳', '刘洋'],
    comments: [['王芳', '庆功宴安排一下？']],
  },
  {
    by: '李娜',
    hoursAgo: 27,
    content: '周末去爬山，五点起床看到了日出，值了。',
    pictures: ['sunrise', 'lake', 'forest'],
    likes: ['王芳'],
    comments: [
      ['刘洋', '这是哪条线路？'],
      ['李娜', '十里琅珰，三个小时就能走完', '刘洋'],
      ['王芳', '下次带上我'],
      ['李娜', '没问题，下周六', '王芳'],
    ],
  },
  {
    by: '王芳',
    hoursAgo: 3,
    content: '给新的空状态画了一组插画，大家更喜欢哪一张？',
    pictures: ['sea', 'desert', 'night', 'lake', 'sunrise', 'forest'],
    likes: ['刘洋', '李娜'],
    comments: [['刘洋', '第三张，适合深色模式']],
  },
];

export function seedPosts(context: Context, people: readonly Account[]): void {
  const posts = postsOf(context);
  const idOf = (name: string) => people.find(({ nickname }) => nickname === name)?.id ?? '';
  // The posts must be published in the order of the list: each draws its id as it is published and
  // the feed sorts by id. Listed the other way round, the oldest would come out on top.
  for (const { by, hoursAgo, content, pictures = [], likes = [], comments = [] } of POSTS) {
    const post = posts.publish({
      author: idOf(by),
      createdAt: context.now() - hoursAgo * HOUR,
      content,
      media: pictures.map(name => ({ type: 'image', url: seedPicture(context, name) })),
      visibility: 'ALL_FRIENDS',
      named: [],
    });
    for (const name of likes) posts.like(post, idOf(name));
    for (const [name, text, answered] of comments) {
      posts.comment(post, idOf(name), text, answered && idOf(answered));
    }
  }
}
