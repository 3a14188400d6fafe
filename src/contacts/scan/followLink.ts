import { explain, isRefusal } from '../../core/errors';
import { logWarn } from '../../core/log';
import { showAlert } from '../../platform/dialogs/alert';
import { confirm, showToast } from '../../ui';
import { type Ending, EXPIRED, type Next, type Offer, offerOf } from './offers';
import type { QrLink } from './scanned';

interface Scanner {
  isOpen(): boolean;
  /** Whether a server is being waited for. */
  setIsWaiting(isWaiting: boolean): void;
}

/** For a refusal without words of its own. */
const REFUSED = { ...EXPIRED, user: '用户二维码已失效，请重新生成' };

/** Looks a code up, asks the person, acts and tells the outcome. Never rejects. */
export async function followLink(link: QrLink, { isOpen, setIsWaiting }: Scanner): Promise<Next> {
  const waitFor = <Result>(work: Promise<Result>) => {
    setIsWaiting(true);
    return work.finally(() => setIsWaiting(false));
  };

  const offer = await waitFor(lookUp(link));
  if (!isOpen()) return 'leave';
  if ('next' in offer) return tell(offer);
  if (!(await confirm(offer.title, offer.question, { confirmText: offer.yes }))) return 'scan on';

  const ending = await waitFor(accept(offer));
  if (isOpen()) return tell(ending);
  if (ending.notice) showToast(ending.notice[1]);
  return 'leave';
}

async function lookUp(link: QrLink): Promise<Offer | Ending> {
  const unknown = (reason: string): Ending => ({ notice: ['无法识别', reason], next: 'scan on' });
  try {
    return (await offerOf(link)) ?? unknown(EXPIRED[link.kind]);
  } catch (error) {
    logWarn('[scan] Failed to look a code up:', error);
    if (!isRefusal(error)) return unknown('网络异常，请稍后重试');
    return unknown(
      link.kind === 'customer' ? '客户邀请二维码无效' : explain(error, REFUSED[link.kind]),
    );
  }
}

async function accept(offer: Offer): Promise<Ending> {
  try {
    return await offer.accept();
  } catch (error) {
    const { title, text, leaves } = offer.failure;
    logWarn('[scan] Failed to follow a code:', error);
    return { notice: [title, explain(error, text)], next: leaves ? 'leave' : 'scan on' };
  }
}

async function tell({ notice, next }: Ending): Promise<Next> {
  if (!notice) return next;
  const [title, text, button = '确定'] = notice;
  return new Promise(resolve =>
    showAlert(title, text, [{ text: button, onPress: () => resolve(next) }]),
  );
}
