import type { InfiniteData, UseInfiniteQueryResult } from '@tanstack/react-query';
import { type ReactElement, useCallback, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { CirclePost, CursorPage } from '../../im/circle/records';
import { AboveKeyboard, Divider, Empty, QueryList } from '../../ui';
import { CirclePostCard } from './card/CirclePostCard';
import { postActions } from './postActions';

interface Props {
  query: UseInfiniteQueryResult<InfiniteData<CursorPage<CirclePost>>>;
  emptyText: string;
  header?: ReactElement;
}

export function PostList({ query, emptyText, header }: Props) {
  /** The posts that were there when the reader left the top; undefined while they are at it. */
  const [known, setKnown] = useState<ReadonlySet<string>>();
  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const isAtTop = nativeEvent.contentOffset.y <= 0;
    if (isAtTop === (known === undefined)) return;
    const posts = query.data?.pages.flatMap(({ data }) => data);
    setKnown(isAtTop ? undefined : new Set(posts?.map(keyOf)));
  };
  // Others' newer ones wait for the way back up: they would push away what is being read.
  const arrange = useCallback(
    (posts: CirclePost[]) => {
      const start = posts.findIndex(({ id }) => known?.has(id));
      return posts.filter(({ mine }, at) => mine || at >= start);
    },
    [known],
  );
  return (
    <AboveKeyboard>
      <QueryList
        query={query}
        keyOf={keyOf}
        renderItem={renderPost}
        arrange={arrange}
        onScroll={onScroll}
        header={header}
        separator={<Divider />}
        empty={<Empty title={emptyText} />}
      />
    </AboveKeyboard>
  );
}

const keyOf = (post: CirclePost) => post.id;
const renderPost = (post: CirclePost) => <CirclePostCard post={post} {...postActions} />;
