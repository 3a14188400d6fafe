/**
 * Reads the JSON of an interactive card. Anybody can write one: a field of a wrong type counts as
 * missing, and what is too deep or too much is left out.
 */
import { clamp } from '../../../../core/clamp';
import { parseOrNothing } from '../../../../core/json';
import { asFields, asList, asNumber, type Fields, isFields } from '../../../../core/read';
import { Allowance } from './allowance';
import {
  type Alignment,
  type Article,
  type Card,
  CONTAINER_TAGS,
  type Control,
  type Element,
  type Header,
  type Layout,
  type Option,
  type Picture,
} from './model';
import {
  firstText,
  imageUrl,
  isString,
  linkOf,
  localizedText,
  nestedText,
  parseBox,
  pictureOf,
} from './readValues';

const DEEPEST = 10;
/** What has its natural width is laid out several times, and again for each such box around it. */
const LEVELS_OF_ACTION = 3;
const MOST_ARTICLES = 8;
const MOST_BARS = 8;

/** Null when the text is no JSON object. */
export function readCard(content: string): Card | null {
  const card = parseOrNothing(content);
  if (!isFields(card)) return null;
  const config = asFields(card.config);
  const body = asFields(card.body);
  const allowance = new Allowance();
  return {
    fillsWidth: config.width_mode === 'fill',
    isCentred: [card.align, config.align, config.horizontal_align].includes('center'),
    header: readHeader(asFields(card.header), asList(config.locales), allowance),
    body: { ...readLayout(body), elements: readElements(objectsIn(body.elements), allowance, 0) },
    link: linkOf(asFields(card.card_link).url),
  };
}

function readHeader(
  header: Fields,
  locales: readonly unknown[],
  allowance: Allowance,
): Header | undefined {
  const { icon } = header;
  const title = localizedText(header.title, locales);
  const subtitle = localizedText(header.subtitle, locales);
  const tags = allowance.take(asList(header.text_tag_list)).map(readTag);
  if (!title && !subtitle && !isFields(icon) && tags.length === 0) return undefined;
  return {
    icon: isFields(icon)
      ? { picture: imageUrl(icon), text: firstText(icon.token, icon.name) || '•' }
      : undefined,
    title,
    subtitle,
    tags,
    ...readSpacing(header),
  };
}

const readSpacing = ({ padding, margin }: Fields) => ({
  padding: parseBox(padding),
  margin: parseBox(margin),
});

const readLayout = (box: Fields): Layout => ({
  isRow: box.direction === 'horizontal' || box.tag === 'column_set' || box.tag === 'action',
  horizontal: readAlignment(box.horizontal_align, 'right'),
  vertical: readAlignment(box.vertical_align, 'bottom'),
  ...readSpacing(box),
});

function readAlignment(value: unknown, end: string): Alignment | undefined {
  if (value === end) return 'flex-end';
  return value === 'center' ? value : undefined;
}

const readElements = (
  elements: readonly Fields[],
  allowance: Allowance,
  depth: number,
): Element[] => allowance.take(elements).map(element => readElement(element, allowance, depth));

function readElement(element: Fields, allowance: Allowance, depth: number): Element {
  const tag = isString(element.tag) ? element.tag : 'unknown';
  const text = firstText(element.content, element.text, element.text_tag);
  switch (tag) {
    case 'plain_text':
    case 'text':
      return { kind: 'text', text };
    case 'markdown':
    case 'lark_md':
      return { kind: allowance.mayFormat(text) ? 'markdown' : 'text', text };
    case 'note':
      return { kind: 'note', text };
    case 'hr':
    case 'divider':
      return { kind: 'divider' };
    case 'icon':
      return { kind: 'icon', text: readIconText(element) };
    case 'text_tag':
      return { kind: 'tags', tags: [readTag(element)] };
    case 'text_tag_list':
      return {
        kind: 'tags',
        tags: allowance.take(firstList(element.items, element.text_tag_list) ?? []).map(readTag),
      };
    case 'img':
    case 'image':
      return { kind: 'picture', ...readPicture(element) };
    case 'img_combination': {
      const children = childrenOf(element);
      const pictures = children.length > 0 ? children : objectsIn(element.img_list);
      return { kind: 'pictures', pictures: allowance.take(pictures).map(readPicture) };
    }
    case 'news':
      return { kind: 'news', articles: allowance.take(readArticles(element)) };
    case 'person':
    case 'person_list': {
      const isList = tag === 'person_list' && Array.isArray(element.persons);
      const people = isList ? allowance.take(objectsIn(element.persons)) : [element];
      return { kind: 'people', people: people.map(readPerson) };
    }
    case 'table':
      return { kind: 'table', ...readTable(element, allowance) };
    case 'chart':
      return {
        kind: 'chart',
        title: localizedText(element.title) || '图表',
        bars: allowance.take(chartData(element.data).slice(0, MOST_BARS)).map(readBar),
      };
    case 'button':
      return {
        kind: 'button',
        ...readControl(tag, element),
        label: nestedText(element.text) || '打开',
        link: linkOf(buttonUrl(element)),
        value: element.value ?? element.action,
      };
    case 'input':
    case 'textarea':
      return { kind: 'field', ...readControl(tag, element) };
    case 'checkbox':
    case 'radio':
      return { kind: 'toggle', ...readControl(tag, element) };
    case 'overflow':
    case 'select_static':
    case 'select_person':
    case 'select_time':
    case 'date_picker':
    case 'picker_datetime':
    case 'multi_select_static':
    case 'multi_select_person': {
      const control = readControl(tag, element);
      const given = allowance.take(asList(element.options));
      const options = (given.length > 0 ? given : [control.label]).map(readOption);
      return { kind: 'options', ...control, options };
    }
    default:
      return readContainer(tag, element, allowance, depth);
  }
}

function readContainer(
  name: string,
  element: Fields,
  allowance: Allowance,
  depth: number,
): Element {
  const tag = CONTAINER_TAGS.find(known => known === name);
  if (!tag) return { kind: 'note', text: `暂不支持的卡片组件：${name}` };
  if (depth >= DEEPEST) return { kind: 'note', text: '卡片内容无法显示' };
  const levels = tag === 'action' ? LEVELS_OF_ACTION : 1;
  return {
    kind: 'container',
    tag,
    // A header may be a text or, like the card's own, hold one beside its looks.
    title: localizedText(asFields(element.header).title ?? element.header ?? element.title),
    elements: readElements(childrenOf(element), allowance, depth + levels),
    ...readLayout(element),
  };
}

/** The first of these that is there, even when it is empty and a later one is not. */
const childrenOf = ({ columns, elements, actions, children, content }: Fields) =>
  objectsIn(columns ?? elements ?? actions ?? children ?? content);

/** A list in the list counts as an object without fields. */
const objectsIn = (list: unknown): Fields[] =>
  asList(list)
    .filter(item => typeof item === 'object' && item !== null)
    .map(asFields);

const firstList = (...values: unknown[]): readonly unknown[] | undefined =>
  values.find(Array.isArray);

const readTag = (tag: unknown) =>
  isFields(tag) ? firstText(tag.text, tag.text_tag, tag.content) : nestedText(tag);

function readIconText(icon: Fields): string {
  const translation = localizedText(icon.i18n ?? icon.i18n_content);
  return firstText(icon, translation, icon.icon_key, icon.name) || '•';
}

const readPicture = (picture: Fields): Picture => ({
  address: imageUrl(picture),
  label: nestedText(picture.alt) || '卡片图片',
});

const readArticles = (news: Fields): Article[] =>
  childrenOf(news)
    .filter(({ tag, title }) => tag === 'news_item' && nestedText(title) !== '')
    .slice(0, MOST_ARTICLES)
    .map(({ title, summary, img_url, url }) => ({
      title: nestedText(title),
      summary: nestedText(summary),
      cover: linkOf(img_url),
      link: linkOf(url),
    }));

const readPerson = (person: Fields) => ({
  name: firstText(person.name, person.user_name, person.user_id) || '用户',
  avatar: pictureOf(person.avatar_url, person.avatar, person.avatar_src),
});

function readTable(table: Fields, allowance: Allowance) {
  const columns = allowance.take(asList(table.columns).filter(isFields));
  const cellsOf = (row: unknown): readonly unknown[] => {
    if (!isFields(row)) return asList(row);
    const listed = firstList(row.values, row.cells, row.data);
    if (listed) return listed;
    if (columns.length === 0) return Object.values(row);
    return columns.map(({ data_key, name, key }) => row[firstText(data_key, name, key)]);
  };
  const head = columns.map(({ display_name, name, data_key }) =>
    firstText(display_name, name, data_key),
  );
  return {
    head: head.length > 0 ? head : undefined,
    rows: allowance
      .take(asList(table.rows))
      .map(row => allowance.take(cellsOf(row)).map(nestedText)),
  };
}

function chartData(data: unknown): readonly unknown[] {
  const { values, series, data: inner } = asFields(data);
  const ofSeries = firstList(series)?.flatMap(one => firstList(asFields(one).data) ?? [one]);
  return firstList(data, values, ofSeries, inner) ?? [];
}

function readBar(point: unknown, place: number) {
  const { value, y, count, name, label, x } = asFields(point);
  return {
    label: firstText(name, label, x, place + 1),
    percent: clamp(asNumber(value ?? y ?? count ?? point) ?? 0, 0, 100),
  };
}

function readControl(tag: string, element: Fields): Control {
  const { element_id: id, label, placeholder, name } = element;
  const question = [element.confirm, asFields(element.action).confirm].find(isFields);
  return {
    tag,
    elementId: isString(id) && id !== '' ? id : undefined,
    label: firstText(label, placeholder, name) || (tag === 'overflow' ? '更多操作' : '请选择'),
    question: question && {
      title: nestedText(question.title) || '请确认操作',
      message: firstText(question.text, question.content),
    },
  };
}

/** The first that is a text, even when it is no link and a later one is. */
function buttonUrl({ url, action, behaviors }: Fields): string | undefined {
  const opened = objectsIn(behaviors).filter(({ type }) => type === 'open_url');
  return [url, asFields(action).url, ...opened.map(one => one.default_url)].find(isString);
}

function readOption(option: unknown): Option {
  const { value: given, key, text, label } = asFields(option);
  const value = given ?? key ?? option;
  return { value, text: firstText(text, label, typeof value === 'boolean' ? `${value}` : value) };
}
