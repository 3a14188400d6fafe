import { createElement, Fragment, type ReactNode } from 'react';

/** Draws a list whose items have no identity but their place. */
export const inPlace = <Item>(
  items: readonly Item[],
  draw: (item: Item, place: number) => ReactNode,
): ReactNode[] => items.map((item, key) => createElement(Fragment, { key }, draw(item, key)));
