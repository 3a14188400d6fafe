import { ContactItem, type ContactItemData } from '../contacts/ContactItem';
import { SectionHeader } from '../contacts/SectionHeader';
import { SearchBar } from '../controls/SearchBar';
import { showToast } from '../overlays/showToast';

const CONTACTS: ContactItemData[] = [
  { name: '李娜', isGroup: false, status: 'online', lastMessageTime: Date.now(), unreadCount: 3 },
  {
    name: '产品讨论组',
    isGroup: true,
    groupMemberCount: 12,
    lastMessage: '王芳：明天的评审改到下午三点，请大家提前把材料放进共享文件夹',
    lastMessageTime: '2025-03-07T09:00:00Z',
    unreadCount: 150,
  },
];

export function Contacts() {
  return (
    <>
      <SearchBar onSubmit={text => showToast(`搜索“${text}”`)} />
      <SectionHeader title="联系人" />
      {CONTACTS.map(contact => (
        <ContactItem key={contact.name} contact={contact} />
      ))}
      <SectionHeader title="会话" sticky />
      {CONTACTS.map(contact => (
        <ContactItem
          key={contact.name}
          contact={contact}
          showLastMessage
          showUnreadBadge
          onPress={({ name }) => showToast(name)}
        />
      ))}
    </>
  );
}
