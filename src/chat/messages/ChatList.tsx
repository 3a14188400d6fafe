/**
 * A list that is read from its end: it opens there, follows what is added while it stands there,
 * and otherwise holds its place, whatever comes above or below.
 */
import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { RefreshControl, StyleSheet } from 'react-native';
import { keyboard } from '../../platform/input/keyboard';

interface ChatListProps<Item> {
  ref?: Ref<ChatListHandle>;
  /** Oldest first. */
  items: readonly Item[];
  keyOf(item: Item): string;
  /** Views are used again for items of the same type. */
  typeOf(item: Item): string;
  areSame(one: Item, other: Item): boolean;
  /** Stays drawn, however far it is scrolled away. */
  keptKey?: string;
  /** A new function is called again for every item on screen. */
  renderItem(item: Item): ReactNode;
  /** The first item came near, or all leave free space: more are wanted above it. */
  onNearStart?(): void;
  /** The list was pulled down. */
  onRefresh?(): void;
  isRefreshing: boolean;
}

export interface ChatListHandle {
  scrollToEnd(): void;
  /** Brings the item to the middle. Does nothing when there is no such item. */
  scrollTo(key: string): void;
}

/** In heights of the list. */
const NEAR = 0.3;

export function ChatList<Item>(props: ChatListProps<Item>) {
  const { ref, items, keyOf, typeOf, areSame, renderItem, onNearStart, onRefresh } = props;
  const list = useRef<LegendListRef>(null);
  /** Standing at its end. Until then it is at its start, and nobody has scrolled there. */
  const [isPlaced, setIsPlaced] = useState(false);
  /** With others before it has found its end, it would stay short of it. */
  const [firstItems] = useState(items);
  const isReady = useRef(false);
  /** Where to go as soon as it is ready. */
  const wanted = useRef<string>(undefined);
  /** The number of items when more were asked for; null once the reader has gone on. */
  const askedAt = useRef<number | null>(null);

  // Without animation: on the way, items would get other heights than expected, and the goal move.
  useImperativeHandle(
    ref,
    () => ({
      scrollToEnd: () => void list.current?.scrollToEnd({ animated: false }),
      scrollTo: key => {
        if (isReady.current) showItem(list.current, key);
        else wanted.current = key;
      },
    }),
    [],
  );

  const askForMore = () => {
    const state = list.current?.getState();
    if (!state || !onNearStart || !isPlaced) return;
    const { scroll, scrollLength, contentLength } = state;
    const overflows = contentLength > scrollLength + 1;
    if (overflows && scroll > NEAR * scrollLength) askedAt.current = null;
    else if (askedAt.current !== items.length) {
      askedAt.current = items.length;
      onNearStart();
    }
  };
  // Also without a scroll: what came may have been too little.
  useEffect(askForMore);

  return (
    <LegendList
      ref={list}
      data={isPlaced ? items : firstItems}
      keyExtractor={keyOf}
      getItemType={typeOf}
      itemsAreEqual={areSame}
      renderItem={({ item }) => renderItem(item)}
      extraData={renderItem}
      recycleItems
      drawDistance={600}
      alwaysRender={{ keys: props.keptKey ? [props.keptKey] : [] }}
      estimatedItemSize={80}
      initialScrollAtEnd
      maintainScrollAtEnd
      maintainVisibleContentPosition
      onScroll={askForMore}
      onReady={() => {
        isReady.current = true;
        if (wanted.current !== undefined) showItem(list.current, wanted.current);
        // Only then has the scroll to the end arrived.
        requestAnimationFrame(() => setIsPlaced(true));
      }}
      scrollEventThrottle={16}
      refreshControl={
        onRefresh && <RefreshControl refreshing={props.isRefreshing} onRefresh={onRefresh} />
      }
      {...keyboard.aboveField}
      // The items bring their own spacing: with padding here the list would open short of its end.
      style={styles.list}
    />
  );
}

const showItem = (list: LegendListRef | null, key: string) =>
  void list?.scrollToKey({ key, animated: false, viewPosition: 0.5 });

const styles = StyleSheet.create({ list: { flex: 1 } });
