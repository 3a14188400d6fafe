import { asOneOf, asText, asTextList, type Fields } from '../../../src/core/read';
import { LONGEST_POST, MOST_PICTURES, VISIBILITIES } from '../../../src/im/circle/records';
import type { Context } from '../../context';
import { objectsOf } from '../../objects/objects';
import { durationOf } from '../../objects/processing';
import { Refusal } from '../../replies';
import type { Post } from './posts';

/** Of a stored file: each friend is sent it. */
const LONGEST_ADDRESS = 500;

type Draft = Pick<Post, 'content' | 'media' | 'visibility' | 'named'>;

/** What a phone wants to publish; refused when it is no post. */
export async function readDraft(context: Context, body: Fields): Promise<Draft> {
  const content = asText(body.content)?.trim() ?? '';
  if (content.length > LONGEST_POST) throw new Refusal('000400', '动态内容过长');
  // No default: a word that isn't understood must not show a post to everybody.
  const visibility = asOneOf(body.visibilityType, VISIBILITIES);
  if (!visibility) throw new Refusal('000400', '请选择谁可以看');
  const named = asTextList(body.visibilityUserIds);
  if (visibility === 'SELECTED' && named.length === 0) {
    throw new Refusal('000400', '请选择可见好友');
  }
  const media = await readMedia(context, body);
  if (!content && media.length === 0) throw new Refusal('000400', '请输入文字、选择图片或视频');
  return { content, media, visibility, named };
}

async function readMedia(context: Context, body: Fields): Promise<Post['media']> {
  const pictures = asTextList(body.imageUrls);
  const video = asText(body.videoUrl);
  function fileAt(url: string): string {
    const file = objectsOf(context).fileAt(url);
    if (!file || url.length > LONGEST_ADDRESS) {
      throw new Refusal('000400', '图片或视频不存在，请重新上传');
    }
    return file;
  }

  if (video) {
    if (pictures.length > 0) throw new Refusal('000400', '图片和视频不可以混合发布');
    return [{ type: 'video', url: video, duration: await durationOf(fileAt(video)) }];
  }
  if (pictures.length > MOST_PICTURES) throw new Refusal('000400', `图片最多${MOST_PICTURES}张`);
  pictures.forEach(fileAt);
  return pictures.map(url => ({ type: 'image', url }));
}
