import { parseFileContent } from '../../../core/messages/content';
import { isHttpUrl } from '../../../core/webAddress';
import type { DisplayMessage } from '../../displayMessage';

/** Only what is still to be uploaded may be a file of this device: others must not name one. */
export function fileOf({ content, extra, isMe, status }: DisplayMessage) {
  const { url, thumbnailUrl = '', ...file } = parseFileContent(content, extra);
  return {
    ...file,
    url: isHttpUrl(url) || (isMe && status !== 'sent') ? url : '',
    thumbnailUrl: isHttpUrl(thumbnailUrl) ? thumbnailUrl : undefined,
  };
}
