/**
 * What people read in a stored message, in SQL. A keyword must not find the JSON around it, the
 * address of a picture or the inside of an emoji marker.
 */
import { EXTRA_SEPARATOR, emojiMarker } from '../../core/messages/content';
import { MsgTypeCode } from '../../core/messages/kinds';
import { anyOf, type Condition, condition } from './messageRows';

/** "%" and "_" stand for themselves. An empty keyword is in every message that has content. */
export function contains(keyword: string): Condition {
  if (keyword === '') return condition('msg_content IS NOT NULL');
  const marked = markerSpellings(keyword).map(text => condition(like('msg_content'), around(text)));
  const placeholders = SAYS.split('?').length - 1;
  return anyOf(condition(SAYS, ...Array<string>(placeholders).fill(around(keyword))), ...marked);
}

const like = (text: string) => `${text} LIKE ? ESCAPE '\\'`;
const around = (keyword: string) => `%${keyword.replace(/[\\%_]/g, '\\$&')}%`;
const ifJson = (text: string) => `CASE WHEN json_valid(${text}) THEN ${text} END`;

/** A history page's content may carry the message's extra behind itself. */
const EXTRA_AT = `INSTR(msg_content || '${EXTRA_SEPARATOR}', '${EXTRA_SEPARATOR}')`;
const CONTENT = `SUBSTR(msg_content, 1, ${EXTRA_AT} - 1)`;
const EXTRA = `SUBSTR(msg_content, ${EXTRA_AT} + ${EXTRA_SEPARATOR.length})`;

/**
 * Older clients send text as kind 1. A product's card is a text of JSON. Nearly every row is done
 * with after the first LIKE.
 */
export const hasLink = condition(
  `msg_type IN (${MsgTypeCode.text}, 1) AND msg_content LIKE '%://%' AND NOT json_valid(${CONTENT})
     AND (${CONTENT} LIKE '%http://%' OR ${CONTENT} LIKE '%https://%')`,
);

const EXTENSIONS = {
  pdf: ['pdf'],
  word: ['doc', 'docx'],
  excel: ['xls', 'xlsx'],
  ppt: ['ppt', 'pptx'],
};

export type DocumentType = keyof typeof EXTENSIONS | 'other';

export function isDocument(type: DocumentType): Condition {
  const extensions = type === 'other' ? Object.values(EXTENSIONS).flat() : EXTENSIONS[type];
  const { where, args } = anyOf(
    ...extensions.map(extension => condition(`${FILE_NAME} LIKE ?`, `%.${extension}`)),
  );
  return { where: type === 'other' ? `NOT (${where})` : where, args };
}

/** Wherever a file's data may stand, under either of its names: older versions encoded some twice. */
const fileData = (...names: string[]) =>
  ['msg_content', `${ifJson('msg_content')} ->> 'url'`, CONTENT, EXTRA, `${ifJson('ext')} ->> '$'`]
    .flatMap(json => names.map(name => `NULLIF(${ifJson(json)} ->> '${name}', '')`))
    .join(', ');

/** Up to its query. The question mark is not written out, since those are counted as arguments. */
const BARE_ADDRESS = `IIF(msg_content LIKE '{%', NULL,
  SUBSTR(${CONTENT}, 1, INSTR(${CONTENT} || char(63), char(63)) - 1))`;
const FILE_NAME = `COALESCE(${fileData('fileName', 'name')}, ${BARE_ADDRESS}, '')`;
export const FILE_SIZE = `COALESCE(${fileData('size', 'fileSize')})`;

/** A marker stands between two zero-width spaces: split at those, it is a piece of its own. */
const PIECES = `json_each('[' || REPLACE(json_quote(${CONTENT}), char(8203), '","') || ']')`;
const BETWEEN_MARKERS = `EXISTS (SELECT 1 FROM ${PIECES}
  WHERE value NOT GLOB '[[]*EMOJI:*]' AND ${like('value')})`;

const inTexts = (where: string, json = CONTENT) => `EXISTS (SELECT 1 FROM json_tree(${ifJson(json)})
  WHERE (${where}) AND ${like('atom')})`;
/** Also in lists, such as those of tags and options. Elsewhere stand addresses, colours and values. */
const READ_IN_A_CARD = `typeof(key) = 'integer' OR path LIKE '%.rows[%' OR path LIKE '%.i18n%'
  OR key IN ('title', 'subtitle', 'content', 'text', 'text_tag', 'label', 'placeholder', 'summary',
    'name', 'user_name', 'display_name')`;
const IN_A_CARD = inTexts(READ_IN_A_CARD);
/** A card or another record stands in a record as its code. */
const IS_CODE = `COALESCE(${ifJson('atom')} -> '$.messages[0].senderName',
  ${ifJson('atom')} -> '$.body.elements') IS NOT NULL`;
const IN_A_RECORD = `EXISTS (SELECT 1 FROM json_tree(${ifJson(CONTENT)}) AS said
  WHERE key IN ('title', 'content')
    AND IIF(${IS_CODE}, ${inTexts(READ_IN_A_CARD, 'said.atom')}, ${like('atom')}))`;

const { image, voice, sticker, video, file, merge_forward, card } = MsgTypeCode;

/** Some programs write JSON with "\u53d1" for every character that isn't ASCII. */
const IS_ESCAPED = `msg_type IN (${merge_forward}, ${card}) AND INSTR(msg_content, '\\u')`;

/** Nearly every row is a text without the keyword, and is done with after one LIKE. */
const SAYS = `CASE
  WHEN msg_type IN (${file}, ${video}) THEN ${like(FILE_NAME)}
  WHEN NOT (${like('msg_content')} OR ${IS_ESCAPED}) THEN 0
  WHEN msg_type IN (${image}, ${voice}, ${sticker}) THEN 0
  WHEN msg_type = ${merge_forward} THEN ${IN_A_RECORD}
  WHEN msg_type = ${card} THEN ${IN_A_CARD}
  WHEN ${ifJson(CONTENT)} ->> 'type' = 'product' THEN ${like(`${CONTENT} ->> 'name'`)}
  WHEN NOT INSTR(msg_content, char(8203)) THEN ${like(CONTENT)}
  ELSE ${BETWEEN_MARKERS} END`;

const EMOJI = /\p{Extended_Pictographic}(?:\ufe0f|\p{Emoji_Modifier}|\u200d.)*/gu;

/** The keyword as messages hold it when its emoji came from the picker; none when it has no emoji. */
function markerSpellings(keyword: string): string[] {
  const keyOf = (emoji: string) =>
    [...emoji].map(part => part.codePointAt(0)?.toString(16).padStart(4, '0')).join('_');
  return [false, true]
    .map(isBig => keyword.replace(EMOJI, emoji => emojiMarker(keyOf(emoji), isBig)))
    .filter(spelling => spelling !== keyword);
}
