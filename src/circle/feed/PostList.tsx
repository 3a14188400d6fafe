import type { InfiniteData, UseInfiniteQueryResult } from '@tanstack/react-query';
import type { ReactElement } from 'react';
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
  return (
    <AboveKeyboard>
      <QueryList
        query={query}
        keyOf={keyOf}
        renderItem={renderPost}
        header={header}
        separator={<Divider />}
        empty={<Empty title={emptyText} />}
      />
    </AboveKeyboard>
  );
}

const keyOf = (post: CirclePost) => post.id;
const renderPost = (post: CirclePost) => <CirclePostCard post={post} {...postActions} />;
