import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { getMediaKind } from '../../media/filePreview/mediaKind';
import { MediaPreview } from '../../media/preview/MediaPreview';
import { type MediaPreviewItem, sourceMessageOf } from '../../media/preview/previewItem';
import { CachedImage } from '../../media/views/CachedImage';
import { openFoundFile } from '../../media/views/openFile';
import { type AppTheme, Empty, QueryList, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { keyOfHit } from '../findHits';
import { MessageRow, openInChat } from '../HitRow';
import { type MessageHit, pictureOf } from '../hits';
import { openFirstLink } from '../openLink';
import { useHits } from '../useHits';
import { type ConversationRequest, findInConversation } from './findInConversation';

const NOTHING = {
  keyword: '未找到相关聊天记录',
  date: '未找到相关聊天记录',
  media: '暂无图片视频',
  file: '暂无文件',
  link: '暂无链接',
};

const LOG_TAGS: Partial<Record<ConversationRequest['by'], string>> = {
  keyword: 'ConversationSearch error:',
  date: 'Date search error:',
};

/** Files, links and pictures open themselves; every other hit opens the chat at its message. */
export function ConversationHits(request: ConversationRequest) {
  const { by, text } = request;
  const query = useHits(
    ['conversation', request],
    page => findInConversation(request, page),
    LOG_TAGS[by] ?? 'Filter search error:',
  );
  const [previewed, setPreviewed] = useState<Previewed>();

  function openFile(hit: MessageHit): void {
    const { file, sentAt } = hit;
    if (!file) return;
    const type = getMediaKind(file.mimeType, file.name);
    if (type) setPreviewed({ hit, type });
    else void openFoundFile(file, sentAt);
  }

  function draw(hit: MessageHit) {
    if (by === 'media') return <MediaCell hit={hit} onOpen={setPreviewed} />;
    const open = by === 'file' ? openFile : by === 'link' ? openFirstLink : undefined;
    const keyword = by === 'keyword' ? text : '';
    return <MessageRow hit={hit} keyword={keyword} onPress={open && (() => open(hit))} />;
  }
  return (
    <>
      <QueryList
        query={query}
        keyOf={keyOfHit}
        renderItem={draw}
        numColumns={by === 'media' ? 3 : 1}
        empty={<Empty title={NOTHING[by]} />}
      />
      {previewed && (
        <MediaPreview
          visible
          items={[pageOf(previewed)]}
          onClose={() => setPreviewed(undefined)}
          onLocateMessage={() => openInChat(previewed.hit)}
        />
      )}
    </>
  );
}

interface Previewed {
  hit: MessageHit;
  type: MediaPreviewItem['type'];
}

/** With all that its chat would know of it. */
function pageOf({ hit, type }: Previewed): MediaPreviewItem {
  const { id, file, sentAt, conversation } = hit;
  const { sessionId, name: title, isGroup } = conversation;
  const sourceMessage = sourceMessageOf(id, { peer: { id: sessionId, isGroup }, title });
  return { ...file, type, uri: file?.url ?? '', timestamp: sentAt, sourceMessage };
}

function MediaCell({ hit, onOpen }: { hit: MessageHit; onOpen(previewed: Previewed): void }) {
  const styles = useThemedStyles(createStyles);
  const type = hit.type === 'video' ? 'video' : 'image';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${hit.text} ${hit.time}`}
      onPress={() => onOpen({ hit, type })}
      style={styles.cell}
    >
      <CachedImage uri="" {...pictureOf(hit)} resizeMode="cover" style={styles.picture} />
      {type === 'video' && (
        <View style={styles.mark}>
          <Icon name="play-circle" />
        </View>
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    cell: { width: '33.33%', aspectRatio: 1, padding: 1 },
    picture: { width: '100%', height: '100%', backgroundColor: colors.background.subtle },
    mark: { position: 'absolute', bottom: spacing.space2, left: spacing.space2 },
  });
