/** A character from a novel. Nothing here understands it: the first sentence that names them describes them. */
import { asText, type Fields } from '../../src/core/read';
import { Refusal } from '../replies';
import { readDetails } from './details';

const MEGABYTES = 20;
export const NOVEL_UPLOAD = {
  bytes: MEGABYTES * 1024 * 1024,
  refusal: `小说文件不能超过 ${MEGABYTES} MB`,
};
const LONGEST_QUOTE = 80;

export async function readNovelForm(form: Fields) {
  const name = asText(form.characterName)?.trim();
  if (!name) throw new Refusal('000400', '请输入人物姓名');
  const novel = textOf(await bytesOf(form.file));
  if (novel === undefined) throw new Refusal('000400', '小说文件不是文本，请选择 .txt 文件');
  if (novel.trim() === '') throw new Refusal('000400', '小说文件是空的');
  const place = novel.indexOf(name);
  if (place < 0) throw new Refusal('000404', `小说中没有找到“${name}”`);

  const description = `（演示：摘自小说）${sentenceAt(novel, place)}`;
  return {
    details: readDetails({ name, description, relationship: form.relationship }),
    picture: pictureOf(await bytesOf(form.avatar)),
  };
}

/** Found from its middle: a list of all sentences can take a hundred times as much as the novel. */
function sentenceAt(novel: string, place: number): string {
  const ends = ['。', '！', '？', '\n'];
  const start = Math.max(...ends.map(end => novel.slice(0, place).lastIndexOf(end))) + 1;
  const [sentence = ''] = /^[^。！？\n]*[。！？]?/.exec(novel.slice(start).trimStart()) ?? [];
  return sentence.trim().slice(0, LONGEST_QUOTE);
}

const bytesOf = async (part: unknown) =>
  part instanceof Blob ? Buffer.from(await part.arrayBuffer()) : Buffer.alloc(0);

/** Chinese novels come in GB 18030 as often as in UTF-8. Undefined for what is no text. */
function textOf(bytes: Buffer): string | undefined {
  const isWide = bytes[0] === 0xff && bytes[1] === 0xfe;
  for (const encoding of isWide ? ['utf-16le'] : ['utf-8', 'gb18030']) {
    try {
      const text = new TextDecoder(encoding, { fatal: true }).decode(bytes);
      return text.includes('\0') ? undefined : text;
    } catch {
      // The next encoding may fit.
    }
  }
  return undefined;
}

/** Phones call every picture a PNG. */
function pictureOf(bytes: Buffer) {
  const start = bytes.toString('hex', 0, 4);
  if (start === '89504e47') return { bytes, name: 'avatar.png' };
  if (start.startsWith('ffd8ff')) return { bytes, name: 'avatar.jpg' };
  throw new Refusal('000400', '无法读取头像');
}
