/** An interactive card as it is drawn: every text is plain, every address checked or missing. */

export interface Card {
  fillsWidth: boolean;
  /** Stands in the middle of the conversation instead of beside its sender. */
  isCentred: boolean;
  header?: Header;
  body: Layout & { elements: Element[] };
  /** Opened by a line at the card's foot. */
  link?: string;
}

export interface Header extends Spacing {
  /** The text stands for a missing picture. */
  icon?: { picture?: string; text: string };
  title: string;
  subtitle: string;
  tags: string[];
}

/** Top, right, bottom, left. */
export type Box = readonly [number, number, number, number];

export interface Spacing {
  padding?: Box;
  margin?: Box;
}

export type Alignment = 'center' | 'flex-end';

export interface Layout extends Spacing {
  isRow: boolean;
  horizontal?: Alignment;
  vertical?: Alignment;
}

export const CONTAINER_TAGS = [
  'column_set',
  'column',
  'form',
  'action',
  'interactive_container',
  'collapsible_panel',
  'recycling_container',
] as const;

export interface Picture {
  address?: string;
  label: string;
}

export interface Article {
  title: string;
  summary: string;
  cover?: string;
  link?: string;
}

/** What the user can work with. */
export interface Control {
  tag: string;
  elementId?: string;
  label: string;
  /** Asked before a button or an option acts. */
  question?: { title: string; message: string };
}

export interface Option {
  text: string;
  value: unknown;
}

export type Element =
  | { kind: 'text' | 'markdown' | 'note' | 'icon'; text: string }
  | { kind: 'divider' }
  | { kind: 'tags'; tags: string[] }
  | ({ kind: 'picture' } & Picture)
  | { kind: 'pictures'; pictures: Picture[] }
  | { kind: 'news'; articles: Article[] }
  | { kind: 'people'; people: { name: string; avatar?: string }[] }
  | { kind: 'table'; head?: string[]; rows: string[][] }
  | { kind: 'chart'; title: string; bars: { label: string; percent: number }[] }
  | ({ kind: 'button'; link?: string; value: unknown } & Control)
  | ({ kind: 'field' } & Control)
  | ({ kind: 'toggle' } & Control)
  | ({ kind: 'options'; options: Option[] } & Control)
  | ({
      kind: 'container';
      tag: (typeof CONTAINER_TAGS)[number];
      title: string;
      elements: Element[];
    } & Layout);

export type ElementOf<Kind extends Element['kind']> = Element & { kind: Kind };

/** What the user did with a control. */
export interface CardAction {
  tag: string;
  elementId?: string;
  value?: unknown;
}
