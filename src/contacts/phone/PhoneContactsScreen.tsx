import { useEffect, useState } from 'react';
import { addressBook } from '../../platform/privacy/addressBook';
import type { PhoneContact } from '../../platform/privacy/addressBook.types';
import { Empty, PageSpinner, Screen } from '../../ui';
import { PhoneContactList } from './PhoneContactList';
import { importContacts, loadContacts } from './phoneContacts';

type Contacts = PhoneContact[] | 'loading' | 'denied' | 'no address book';

export function PhoneContactsScreen() {
  const [contacts, setContacts] = useState<Contacts>(addressBook ? 'loading' : 'no address book');
  useEffect(() => {
    if (addressBook) void loadContacts(addressBook).then(setContacts);
  }, []);

  return (
    <Screen safeArea={false}>
      {contacts === 'loading' ? (
        <PageSpinner size="large" text="正在读取通讯录..." />
      ) : contacts === 'denied' ? (
        <Empty
          icon="contacts-outline"
          title="无法访问通讯录"
          description="请在系统设置中允许访问通讯录"
        />
      ) : contacts === 'no address book' ? (
        <Empty
          icon="contacts-outline"
          title="浏览器无法读取通讯录"
          description="可以选择从手机导出的联系人文件（.vcf），文件只在本机读取"
          buttonText="选择联系人文件"
          onButtonPress={async () => setContacts((await importContacts()) ?? contacts)}
        />
      ) : contacts.length === 0 ? (
        <Empty
          icon="contacts-outline"
          title="通讯录为空"
          description="您的手机通讯录中没有联系人"
        />
      ) : (
        <PhoneContactList contacts={contacts} />
      )}
    </Screen>
  );
}
