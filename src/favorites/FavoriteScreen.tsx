import { useState } from 'react';
import { explain } from '../core/errors';
import { logWarn } from '../core/log';
import { showAlert } from '../platform/dialogs/alert';
import { BackButton, choose, IconButton, Screen, ScreenHeader } from '../ui';
import { copyWithToast } from '../ui/overlays/copyWithToast';
import { FavoriteDetail } from './FavoriteDetail';
import { FavoriteList } from './FavoriteList';
import { FavoriteNoteDialog } from './FavoriteNoteDialog';
import { copiedTextOf, type FavoriteItem } from './favoriteItem';
import { createNote, deleteFavoriteItem } from './favoriteQueries';
import { type Detail, openFavorite } from './openFavorite';

export function FavoriteScreen() {
  const [detail, setDetail] = useState<Detail>();
  const [isWriting, setIsWriting] = useState(false);
  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title="我的收藏"
        left={<BackButton />}
        right={
          <IconButton
            icon="note-plus-outline"
            accessibilityLabel="新建笔记"
            onPress={() => setIsWriting(true)}
          />
        }
      />
      <FavoriteList onPress={item => setDetail(openFavorite(item))} onLongPress={showMenu} />
      {detail && <FavoriteDetail detail={detail} onClose={() => setDetail(undefined)} />}
      {isWriting && <FavoriteNoteDialog onSave={createNote} onClose={() => setIsWriting(false)} />}
    </Screen>
  );
}

async function showMenu(item: FavoriteItem): Promise<void> {
  const act = await choose('收藏', [
    { value: copy, label: '复制内容', icon: 'content-copy' },
    { value: remove, label: '删除收藏', icon: 'delete-outline', danger: true },
  ]);
  await act?.(item);
}

const copy = (item: FavoriteItem) => copyWithToast(copiedTextOf(item));

const remove = (item: FavoriteItem) =>
  deleteFavoriteItem(item).catch(error => {
    logWarn('[FavoriteScreen] delete failed', error);
    showAlert('提示', explain(error, '删除收藏失败'));
  });
