/** For each operation, parameters made from what the screen shows. Times are always tomorrow's. */

import { asFields, asList, asText, asTexts, type Fields, isFields } from '../../src/core/read';
import { addDays, isDateKey, toDateKeyFromDate } from '../../src/core/time/calendar';
import type { Request } from './request';

export const DEMO = '【演示】';

/** A task's title takes no more, also when each is an emoji. */
const LONGEST_TOPIC = 90;

interface Proposal {
  /** Asks for it in a typed question. */
  word: string;
  description: string;
  params: Fields;
}

/** By operation; what makes no sense on this screen is missing. */
type Proposals = Record<string, Proposal | undefined>;

export function proposalsFor(request: Request): Proposals {
  const { now, task, contact, document } = request.contextData;
  const today = asText(now)?.slice(0, 10);
  const tomorrow = addDays(isDateKey(today) ? today : toDateKeyFromDate(Date.now()), 1);
  if (request.surface === 'chat') return inChat(request, tomorrow);
  if (isFields(task)) return onTask(task, tomorrow);
  if (isFields(contact)) return onContact(contact, tomorrow);
  if (isFields(document)) return onDocument(document, tomorrow);
  return onCloudList(request);
}

/** The latest that was said in words, of which a mere link has none, else whatever came last. */
export const subjectOf = (messages: Request['messages']) =>
  messages.findLast(({ isText, content }) => isText && brief(content)) ?? messages.at(-1);

function inChat({ messages, conversationName, userPrompt }: Request, tomorrow: string): Proposals {
  // "建一个任务：订会议室", not "15:00".
  const [, order = ''] = /(?<!\d)[：:] ?(.*)/.exec(plain(userPrompt)) ?? [];
  const asked = startOf(order, LONGEST_TOPIC);
  const topic = asked || brief(subjectOf(messages)?.content) || conversationName;
  const lines = messages
    .slice(-5)
    .map(({ senderName, content }) => `${senderName}：${brief(content)}`);
  const summary = [`${DEMO}读了 ${messages.length} 条消息，最近的是：`, ...lines].join('\n');
  const heard = messages.filter(({ senderRole }) => senderRole === 'other');
  const others = heard.filter(({ senderId }) => /^\d+$/.test(senderId));
  const answered = brief(subjectOf(heard)?.content) || topic;
  const title = `${conversationName}纪要`;
  return {
    'chat.create_task': propose('任务', `跟进：${topic}`, {
      title: `跟进：${topic}`,
      dueAt: `${tomorrow} 18:00:00`,
    }),
    'chat.create_reminder': remind(topic, tomorrow),
    'chat.create_schedule': propose('日程', `明天 10:00 讨论：${topic}`, {
      title: `讨论：${topic}`,
      startsAt: `${tomorrow} 10:00:00`,
      endsAt: `${tomorrow} 11:00:00`,
      attendeeUserIds: [...new Set(others.map(({ senderId }) => senderId))],
      reminderMinutes: 15,
    }),
    'chat.save_to_cloud': propose('文档', `存为「${title}」`, { title, content: summary }),
    'chat.summarize': propose('总结', `最近 ${messages.length} 条消息`, { content: summary }),
    'chat.generate_reply': write('回复', `收到，关于“${answered}”，我明天答复你。`),
  };
}

function onTask(task: Fields, tomorrow: string): Proposals {
  const { title, dueAt } = asTexts(task, 'title', 'dueAt');
  const subtasks = asList(task.subtasks).map(asFields);
  const progress = `「${brief(title)}」的子任务完成了 ${subtasks.filter(({ completed }) => completed).length}/${subtasks.length}`;
  const [owner, ...people] = [task.assignee, task.creator, ...asList(task.followers)].map(person =>
    asTexts(person, 'userId', 'name'),
  );
  const other = people.find(({ userId }) => userId !== owner?.userId);
  const steps = ['明确范围', '动手完成', '检查验收'];
  return {
    'task.summarize_progress': write('总结', `${progress}。`),
    'task.risk_analysis': write(
      '风险',
      dueAt ? `须在 ${dueAt} 前完成。` : '没有截止时间，容易被搁置。',
    ),
    'task.extract_dependencies': write(
      '依赖',
      other ? `需要与${other.name}协作。` : '没有其他参与人。',
    ),
    'task.generate_status_update': write('汇报', `各位好，${progress}。`),
    'task.split_subtasks': propose('拆分', steps.join('、'), { subtasks: steps }),
    'task.update_due_date': propose('截止', '改到明天 20:00', { dueAt: `${tomorrow} 20:00:00` }),
    'task.create_reminder': remind(brief(title), tomorrow),
    'task.assign_owner':
      other && propose('转交', `转交给${other.name}`, { assigneeId: other.userId }),
  };
}

function onContact(contact: Fields, tomorrow: string): Proposals {
  const name = brief(asText(contact.nickname) ?? asText(contact.name));
  const hasStar = contact.starMark === 1;
  return {
    'contact.summarize_interactions': write('总结', `${name}是你的好友；资料页不含聊天内容。`),
    'contact.suggest_follow_up': write('跟进', `明天问问${name}的近况。`),
    'contact.draft_message': write('草稿', `${name}你好，明天方便聊十分钟吗？`),
    'contact.find_shared_context': write('共同', `资料页没有列出你与${name}的共同群聊。`),
    'contact.update_remark': propose('备注', `改为“${name}（同事）”`, {
      remark: `${name}（同事）`,
    }),
    'contact.update_tags': propose('星标', hasStar ? '取消星标' : '设为星标朋友', {
      starMark: hasStar ? 0 : 1,
    }),
    'contact.create_reminder': remind(`联系${name}`, tomorrow),
  };
}

function onDocument(document: Fields, tomorrow: string): Proposals {
  const { title, plainText } = asTexts(document, 'title', 'plainText');
  const points = plainText.split('\n').map(brief).filter(Boolean).slice(0, 3);
  const first = points[0] ?? title;
  const rewrite = (word: string) =>
    document.truncated
      ? undefined
      : propose(word, '保留原文，在文末加一行说明', {
          content: `${plainText}\n\n${DEMO}本地服务不会${word}，原文未改。`,
        });
  return {
    'cloud_document.summarize': write(
      '总结',
      `「${title}」共 ${plainText.length} 字，开头是“${first}”。`,
    ),
    'cloud_document.rewrite': rewrite('润色'),
    'cloud_document.translate': rewrite('翻译'),
    'cloud_document.extract_actions': propose('待办', `把开头 ${points.length} 行建为任务`, {
      content: points.join('\n'),
      tasks: points.map(point => ({ title: point })),
    }),
    'cloud_document.generate_outline': propose('大纲', `新建「${title}大纲」`, {
      title: `${title}大纲`,
      content: [`# ${title}`, ...points.map(point => `- ${point}`)].join('\n'),
    }),
    'cloud_document.create_task_from_selection': propose('任务', `落实：${first}`, {
      title: `落实：${first}`,
      dueAt: `${tomorrow} 18:00:00`,
    }),
    'cloud_document.create_version': propose('版本', '保存为“演示版本”', {
      versionName: '演示版本',
    }),
    'cloud_document.share_suggestion': write('分享', `请大家看看「${title}」，明天前给出意见。`),
  };
}

function onCloudList({ conversationName, contextData }: Request): Proposals {
  const { nodes, spaces, versions, file } = contextData;
  const names = [...asList(nodes ?? spaces ?? versions), file]
    .map(asFields)
    .flatMap(({ name, versionName, fileName }) => asText(name ?? versionName ?? fileName) ?? []);
  const listed = names.length > 0 ? `有：${names.slice(0, 10).join('、')}` : '没有内容';
  return { 'cloud_document.summarize': write('总结', `「${conversationName}」里${listed}。`) };
}

const propose = (word: string, description: string, params: Fields): Proposal => ({
  word,
  description,
  params,
});

const write = (word: string, text: string) => propose(word, text, { content: DEMO + text });

const remind = (content: string, day: string) =>
  propose('提醒', `明天 09:00：${content}`, { content, remindAt: `${day} 09:00:00` });

/** A text without links, and without the brackets that a phone takes for gaps to fill in. */
const plain = (text = '') =>
  text
    .replace(/[[\]{}]|https?:[^\s：]+/gi, '')
    .replace(/\s+/g, ' ')
    .trim();

const startOf = (text: string, length: number) => [...text].slice(0, length).join('');
const brief = (text?: string) => startOf(plain(text), 24);
