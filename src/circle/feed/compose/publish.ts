import { RefusedError } from '../../../core/errors';
import { circleApi, type NewPost } from '../../../im/circle/circleApi';
import { toJpeg } from '../../../media/pick/jpeg';
import type { PickedMedia } from '../../../media/pick/pick';
import { discardPickedCopy } from '../../../media/pick/pickedCopy';
import { resolveImageMime, resolveVideoMime } from '../../../media/upload/mimeTypes';
import { describeUploadError, uploadFile } from '../../../media/upload/upload';
import { reloadCircle } from '../queries';

export type Audience = Pick<NewPost, 'visibilityType' | 'visibilityUserIds'>;

/** Why these can't stand in one post; undefined when they can. */
export function mistakeIn(media: readonly PickedMedia[]): string | undefined {
  const videos = media.filter(({ kind }) => kind === 'video').length;
  if (videos > 0 && videos < media.length) return '图片和视频不可以混合发布';
  return videos > 1 ? '发布动态视频最多1个' : undefined;
}

export async function publish(text: string, media: readonly PickedMedia[], audience: Audience) {
  const post: NewPost = { content: text.trim(), imageUrls: [], ...audience };
  if (!post.content && media.length === 0) throw new RefusedError('请输入文字、选择图片或视频');
  // The server says so too, but only once everything has been uploaded.
  if (audience.visibilityType === 'SELECTED' && audience.visibilityUserIds.length === 0) {
    throw new RefusedError('请选择可见好友');
  }
  for (const item of media) {
    const url = await upload(item);
    if (item.kind === 'video') post.videoUrl = url;
    else post.imageUrls.push(url);
  }
  await circleApi.createPost(post);
  reloadCircle();
  for (const { uri } of media) void discardPickedCopy(uri);
}

async function upload({ uri, kind, fileName: name, mimeType }: PickedMedia): Promise<string> {
  const type = mimeType ?? (kind === 'video' ? resolveVideoMime(name) : resolveImageMime(name));
  try {
    if (type !== 'image/jpeg') return await uploadFile({ uri, name, type });
    // Without the place where it was taken: whoever sees a post may be a stranger.
    const { path } = await toJpeg(uri);
    return await uploadFile({ uri: path, name, type }).finally(() => discardPickedCopy(path));
  } catch (error) {
    throw new RefusedError(describeUploadError(error));
  }
}
