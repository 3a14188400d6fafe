/** The interactive card of the operations assistant: who comes along on the team's outing. */
import type { Fields } from '../../src/core/read';

export interface Answer {
  /** Missing while the form is open. */
  decision?: 'join' | 'decline';
  day?: string;
  needsBus?: boolean;
  remark?: string;
}

const DAYS = ['周六', '周日'];
const LONGEST_REMARK = 200;

/** Undefined for what the card has no control for. */
export function withAction(answer: Answer, { elementId, value }: Fields): Answer | undefined {
  switch (elementId) {
    case 'day':
      return { ...answer, day: DAYS.find(day => day === value) };
    case 'bus':
      return { ...answer, needsBus: value === true };
    case 'remark':
      return { ...answer, remark: typeof value === 'string' ? value.slice(0, LONGEST_REMARK) : '' };
    case 'join':
    case 'decline':
      return { ...answer, decision: elementId };
    case 'change':
      return {};
    default:
      return undefined;
  }
}

export function outingCard(answer: Answer): string {
  const state = { join: '已报名', decline: '不参加', open: '报名中' }[answer.decision ?? 'open'];
  return JSON.stringify({
    schema: '2.0',
    config: { summary: { content: '[活动] 莫干山团建报名' } },
    header: {
      title: { content: '莫干山团建报名' },
      subtitle: { content: '徒步、烧烤，当天往返' },
      text_tag_list: [state],
    },
    body: { elements: answer.decision ? receipt(answer) : form(answer) },
  });
}

const button = (id: string, content: string) => ({
  tag: 'button',
  element_id: id,
  text: { content },
});

const form = (answer: Answer) => [
  { tag: 'select_static', element_id: 'day', label: '哪天方便', options: DAYS },
  { tag: 'checkbox', element_id: 'bus', label: '乘坐公司班车' },
  { tag: 'input', element_id: 'remark', placeholder: '忌口或其他备注' },
  // A phone forgets its ticks when the card leaves the screen; they are handed in all the same.
  { tag: 'plain_text', content: `将提交：${wordsOf(answer).join('，')}` },
  {
    tag: 'action',
    actions: [
      button('join', '报名'),
      { ...button('decline', '不参加'), confirm: { title: '确定不参加吗？' } },
    ],
  },
];

function receipt(answer: Answer) {
  const [day, way, remark] = wordsOf(answer);
  const rows = [
    ['日期', day],
    ['出行', way],
    ['备注', remark],
  ];
  return [
    answer.decision === 'join'
      ? { tag: 'table', rows }
      : { tag: 'plain_text', content: '好的，下次再约。' },
    button('change', '重新填写'),
  ];
}

const wordsOf = ({ day, needsBus, remark }: Answer) => [
  day ?? '周六周日都可以',
  needsBus ? '乘坐班车' : '自行前往',
  remark || '没有备注',
];
