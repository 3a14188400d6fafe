/** One favourite, over the list. */
import { useEffect, useState } from 'react';
import { openCardUrl } from '../core/navigation/navigation';
import type { FavoriteNote } from '../im/favorites/favoriteApi';
import { Markdown } from '../media/markdown/Markdown';
import { MessageText } from '../media/markdown/MessageText';
import { MediaPreview } from '../media/preview/MediaPreview';
import { usePlayback } from '../media/voice/usePlayback';
import { AppText, Button, LoadingSpinner } from '../ui';
import { DetailDialog } from './DetailDialog';
import { FavoriteNoteDialog } from './FavoriteNoteDialog';
import type { FavoriteItem } from './favoriteItem';
import { fetchNoteDetail, updateNoteItem } from './favoriteQueries';
import type { Detail } from './openFavorite';

export function FavoriteDetail({ detail, onClose }: { detail: Detail; onClose(): void }) {
  switch (detail.kind) {
    case 'media':
      return <MediaPreview visible items={[detail.media]} onClose={onClose} />;
    case 'note':
      return <NoteDetail item={detail.item} onClose={onClose} />;
    case 'voice':
      return (
        <DetailDialog title="[语音]" onClose={onClose}>
          {detail.url ? <VoicePlayView url={detail.url} /> : <AppText>语音文件不存在</AppText>}
          {detail.seconds > 0 && (
            <AppText variant="footnote" tone="tertiary">{`时长: ${detail.seconds}秒`}</AppText>
          )}
        </DetailDialog>
      );
    case 'text':
      return (
        <DetailDialog title={detail.title} onClose={onClose}>
          <AppText selectable>
            <MessageText text={detail.text} size={32} bigSize={64} />
          </AppText>
        </DetailDialog>
      );
  }
}

function VoicePlayView({ url }: { url: string }) {
  const { isPlaying, toggle } = usePlayback(url);
  return <Button title={isPlaying ? '停止播放' : '点击播放语音'} onPress={toggle} />;
}

function NoteDetail({ item, onClose }: { item: FavoriteItem; onClose(): void }) {
  const [note, setNote] = useState<FavoriteNote>();
  const [isEditing, setIsEditing] = useState(false);
  useEffect(() => void fetchNoteDetail(item).then(setNote), [item]);

  async function save(edited: FavoriteNote, source: FavoriteNote) {
    await updateNoteItem(item, edited, source);
    setNote(edited);
  }
  async function refetch() {
    const data = await fetchNoteDetail(item);
    setNote(data);
    return { data };
  }
  function onLink(address: string) {
    // The browser would open behind the dialog.
    onClose();
    openCardUrl(address);
  }
  return (
    <DetailDialog
      title={note?.title ?? '笔记'}
      onClose={onClose}
      footer={
        note && <Button type="secondary" title="编辑笔记" onPress={() => setIsEditing(true)} />
      }
      above={
        isEditing && (
          <FavoriteNoteDialog
            note={note}
            refetch={refetch}
            onSave={save}
            onClose={() => setIsEditing(false)}
          />
        )
      }
    >
      {note ? <Markdown source={note.content || '(空)'} links={{ onLink }} /> : <LoadingSpinner />}
    </DetailDialog>
  );
}
