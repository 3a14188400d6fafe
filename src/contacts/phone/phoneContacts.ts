/** The address book never leaves the device: only the number that the person taps is looked up. */
import { CloudApiError } from '../../auth/http/http';
import { permissions } from '../../core/device/permissions';
import { explain } from '../../core/errors';
import { logWarn } from '../../core/log';
import { friendApi } from '../../im/people/friendApi';
import { pickFile } from '../../media/pick/pick';
import { discardPickedCopy } from '../../media/pick/pickedCopy';
import { showAlert } from '../../platform/dialogs/alert';
import type { AddressBook, PhoneContact } from '../../platform/privacy/addressBook.types';
import { files } from '../../platform/storage/files';
import { confirm } from '../../ui';
import { readVCards } from './vCard';

export async function loadContacts(book: AddressBook): Promise<PhoneContact[] | 'denied'> {
  try {
    return (await hasAccess(book)) ? await book.read() : 'denied';
  } catch (error) {
    logWarn('[PhoneContacts] load contacts failed:', error);
    showAlert('加载失败', '无法读取手机通讯录');
    return [];
  }
}

async function hasAccess(book: AddressBook): Promise<boolean> {
  const access = await book.access().catch(() => 'undecided');
  if (access !== 'undecided') return access === 'granted';
  const agrees = await confirm(
    '通讯录权限说明',
    '添加手机联系人好友需要读取通讯录，用于匹配已注册用户。我们仅在您主动使用此功能时读取。',
    { cancelText: '暂不授权', confirmText: '继续授权' },
  );
  if (!agrees) return false;
  const rationale = { title: '通讯录权限', message: '需要访问您的通讯录以添加好友' };
  // Android asks here, iOS at the address book's own request.
  const answer = await permissions.request('READ_CONTACTS', rationale);
  return answer === 'granted' && book.requestAccess();
}

/** Where there is no address book. Null when no file was chosen, or one without contacts. */
export async function importContacts(): Promise<PhoneContact[] | null> {
  const file = await pickFile();
  if (!file) return null;
  const contacts = await files.readText(file.uri).then(readVCards, () => []);
  void discardPickedCopy(file.uri);
  if (contacts.length > 0) return contacts;
  showAlert('加载失败', '该文件中没有联系人，请选择 .vcf 文件');
  return null;
}

/** Who could be asked to be a friend, or the reason why nobody can. */
export async function lookUpContact({ name, phone }: PhoneContact) {
  if (!phone) return '该联系人没有手机号';
  try {
    const user = await friendApi.getFriendBasicProfileByPhone(phone);
    if (!user?.username) return NOT_REGISTERED;
    return user.isFriend
      ? '对方已是你的好友'
      : { userId: user.username, name: user.nickname || name };
  } catch (error) {
    logWarn('[PhoneContacts] query contact failed:', error);
    const isUnknown = error instanceof CloudApiError && error.code === '000404';
    return isUnknown ? NOT_REGISTERED : explain(error, '网络异常，请稍后重试');
  }
}

const NOT_REGISTERED = '该用户未注册';
