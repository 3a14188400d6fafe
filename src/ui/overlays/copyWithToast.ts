import { clipboard } from '../../platform/sharing/clipboard';
import { showToast } from './showToast';

/** Copies the text and says whether that worked: a browser may refuse. */
export const copyWithToast = (text: string, done = '已复制') =>
  clipboard.setText(text).then(
    () => showToast(done),
    () => showToast('复制失败'),
  );
