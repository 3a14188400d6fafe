import { openRoute } from '../../core/navigation/navigation';
import { favoriteApi } from '../../im/favorites/favoriteApi';
import { BottomSheet, ListRow, showToast } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { copyWithToast } from '../../ui/overlays/copyWithToast';
import { openOutside } from './openOutside';

interface Props {
  visible: boolean;
  /** Of the page that shows now, without credentials. */
  address: string;
  /** Empty when the page was opened without one. */
  title: string;
  onClose(): void;
  onRefresh(): void;
}

export function WebViewMoreMenu({ visible, address, title, onClose, onRefresh }: Props) {
  const copyLink = () => copyWithToast(address, '链接已复制');
  const keep = () =>
    keepPage(address, title || address).then(
      () => showToast('已收藏'),
      () => showToast('收藏失败'),
    );
  const sendToFriend = () =>
    openRoute('ForwardMessage', {
      messageId: `webview_${Date.now()}`,
      messageContent: address,
      messageType: 'text',
    });

  const rows: { label: string; icon: IconName; run(): void }[] = [
    { label: '发送给朋友', icon: 'share-variant-outline', run: sendToFriend },
    { label: '收藏', icon: 'star-outline', run: keep },
    { label: '复制链接', icon: 'content-copy', run: copyLink },
    { label: '在浏览器中打开', icon: 'open-in-new', run: () => openOutside(address) },
    { label: '刷新', icon: 'refresh', run: onRefresh },
  ];
  return (
    <BottomSheet visible={visible} title="更多" onClose={onClose}>
      {rows.map(({ label, icon, run }) => (
        <ListRow
          key={label}
          title={label}
          leading={<Icon name={icon} />}
          showChevron={false}
          onPress={() => {
            onClose();
            run();
          }}
        />
      ))}
    </BottomSheet>
  );
}

const keepPage = (url: string, title: string) =>
  favoriteApi.addFavorite({
    sourceType: 'web',
    sourceId: Date.now(),
    contentType: 'link',
    content: JSON.stringify({ url, title }),
  });
