/** The messages of one conversation, the newest at the bottom. */
import {
  memo,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useMemo,
  useRef,
} from 'react';
import { shallow } from 'zustand/shallow';
import { useToday } from '../../core/device/today';
import { localTime } from '../../core/time/calendar';
import { useHeardMessage } from '../../media/voice/usePlayback';
import { AppText, useAppTheme } from '../../ui';
import type { DisplayMessage } from '../displayMessage';
import { type BubbleContext, ChatBubble } from './bubble/ChatBubble';
import { ChatList, type ChatListHandle } from './ChatList';
import { Notice } from './Notice';
import { isSameRow, toRows } from './rows';

/** Callbacks must stay the same between draws: a new one draws every bubble again. */
export interface MessageListProps extends BubbleContext {
  ref?: Ref<MessageListHandle>;
  /** Oldest first. An unchanged message must be the same object as before. */
  messages: readonly DisplayMessage[];
  /** Older messages are wanted. Never called while `loadingMore`; left out when there are none. */
  onLoadMore?(): void;
  loadingMore?: boolean;
  /** Pulling the list down asks for what may be missing. */
  onRefresh?(): void;
  isRefreshing?: boolean;
  /** As soon as this message is drawn, the list goes there and it flashes. */
  highlightedMessageId?: string;
  /** The flash is over: the owner clears `highlightedMessageId`. */
  onHighlightComplete?(): void;
  selectedIds?: readonly string[];
  /** Without a height it would lose the reader's place when it is drawn: it waits. */
  isCovered?: boolean;
}

/** The list opens at the newest message and follows new ones while it stands there, by itself. */
export interface MessageListHandle {
  scrollToNewest(): void;
}

/** A little longer than the flash itself. */
const HIGHLIGHT_DURATION = 2200;

/** What it follows by itself goes on as properties too: a covered list is not drawn for that either. */
export function MessageList(props: MessageListProps) {
  return <Rows {...props} today={useToday()} heardId={useHeardMessage()} />;
}

const Rows = memo(function Rows({
  ref,
  today,
  heardId,
  messages,
  onLoadMore,
  loadingMore = false,
  onRefresh,
  isRefreshing = false,
  highlightedMessageId,
  onHighlightComplete,
  selectedIds,
  ...context
}: MessageListProps & { today: string; heardId?: string }) {
  const list = useRef<ChatListHandle>(null);
  useImperativeHandle(ref, () => ({ scrollToNewest: () => list.current?.scrollToEnd() }), []);

  const rows = useMemo(() => toRows(messages, localTime(today).getTime()), [messages, today]);
  const selected = useMemo(() => new Set(selectedIds), [selectedIds]);

  const flashing = messages.find(({ id }) => id === highlightedMessageId)?.id;
  const endHighlight = useEffectEvent(() => onHighlightComplete?.());
  useEffect(() => {
    if (flashing === undefined) return;
    list.current?.scrollTo(flashing);
    const timer = setTimeout(endHighlight, HIGHLIGHT_DURATION);
    return () => clearTimeout(timer);
  }, [flashing]);

  // The list finds its place by its first messages.
  if (rows.length === 0) return null;
  return (
    <ChatList
      ref={list}
      items={rows}
      keyOf={row => row.key}
      typeOf={row => row.kind}
      areSame={isSameRow}
      keptKey={heardId}
      renderItem={row => {
        if (row.kind !== 'message') {
          return row.kind === 'time' ? <TimeLine text={row.text} /> : <Notice text={row.text} />;
        }
        return (
          <ChatBubble
            {...context}
            message={row.message}
            continuesRun={row.continuesRun}
            isHighlighted={row.key === flashing}
            isSelected={selected.has(row.key)}
          />
        );
      }}
      onNearStart={loadingMore ? undefined : onLoadMore}
      onRefresh={onRefresh}
      isRefreshing={isRefreshing}
    />
  );
}, isDrawnAlready);

function isDrawnAlready(drawn: MessageListProps, wanted: MessageListProps): boolean {
  return wanted.isCovered || shallow(drawn, wanted);
}

function TimeLine({ text }: { text: string }) {
  const { spacing } = useAppTheme();
  return (
    <AppText
      variant="caption"
      tone="tertiary"
      style={{ paddingVertical: spacing.space2, textAlign: 'center' }}
    >
      {text}
    </AppText>
  );
}
