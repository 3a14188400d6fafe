/** Draws the HTML of articles and agreements as native texts. Scripts, styles and unknown tags' looks are left out. */
import { type ChildNode, Element, isTag, isText } from 'domhandler';
import { DomUtils, parseDocument } from 'htmlparser2';
import { Fragment, type ReactNode, useEffect, useState } from 'react';
import {
  Image,
  ScrollView,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';
import { AppText } from './AppText';
import { LinkText } from './LinkText';

const BLOCKS = new Set([
  ...['p', 'div', 'section', 'article', 'figure', 'blockquote', 'ul', 'ol', 'li', 'img'],
  ...['main', 'header', 'footer', 'nav', 'aside', 'form', 'center', 'address', 'pre', 'hr'],
  ...['table', 'caption', 'tr', 'th', 'td', 'dl', 'dt', 'dd', 'figcaption'],
  ...['h1', 'h2', 'h3', 'h4', 'h5', 'h6'],
]);
/** No heading can hold them. */
const WITHOUT_TEXT = new Set(['img', 'table']);
/** They are their content. */
const GROUPS = new Set(['html', 'body', 'thead', 'tbody', 'tfoot']);
const INVISIBLE = new Set(['script', 'style', 'head', 'title', 'template']);
const TEXT_STYLES: Record<string, TextStyle> = {
  th: { fontWeight: '600' },
  b: { fontWeight: '600' },
  strong: { fontWeight: '600' },
  i: { fontStyle: 'italic' },
  em: { fontStyle: 'italic' },
  u: { textDecorationLine: 'underline' },
};
/** So wide is each cell of a table at least. */
const CELL = 96;

interface HtmlProps {
  html: string;
  /** Left out, links are plain text. */
  onLink?(address: string): void;
}

export function HtmlContent({ html, onLink }: HtmlProps) {
  const { spacing } = useAppTheme();
  const tableStyles: Record<string, ViewStyle> = useThemedStyles(createTableStyles);

  const inline = (node: ChildNode, key: number): ReactNode => {
    if (isText(node)) return node.data.replace(/\s+/g, ' ');
    if (!isTag(node) || INVISIBLE.has(node.name)) return null;
    if (node.name === 'br') return '\n';
    const children = node.children.map(inline);
    const { href } = node.attribs;
    if (node.name === 'a' && href && onLink) {
      return (
        <LinkText key={key} onPress={() => onLink(href)}>
          {children}
        </LinkText>
      );
    }
    const style = TEXT_STYLES[node.name];
    if (!style) return <Fragment key={key}>{children}</Fragment>;
    return (
      <AppText key={key} variant="subhead" tone="secondary" style={style}>
        {children}
      </AppText>
    );
  };

  const paragraph = (nodes: ChildNode[], key: number, style?: StyleProp<TextStyle>) => (
    <AppText key={key} variant="subhead" tone="secondary" style={style}>
      {nodes.map(inline)}
    </AppText>
  );

  const block = (element: Element, key: number, marker = ''): ReactNode => {
    if (/^h[1-6]$/.test(element.name) && !holds(element, WITHOUT_TEXT)) {
      return (
        <AppText key={key} variant="headline" accessibilityRole="header">
          {element.children.map(inline)}
        </AppText>
      );
    }
    if (element.name === 'img') {
      return <Picture key={key} address={element.attribs.src} label={element.attribs.alt} />;
    }
    const isList = element.name === 'ul' || element.name === 'ol';
    let number = (Number(element.attribs.start) || 1) - 1;
    const content = runs(element.children).map((run, index) => {
      if (Array.isArray(run)) return paragraph(run, index, TEXT_STYLES[element.name]);
      if (!isList) return block(run, index);
      // A list within the list: indented, but no item of it.
      if (run.name !== 'li') return block(run, index, ' ');
      number += 1;
      return block(run, index, element.name === 'ol' ? `${number}.` : '•');
    });
    if (element.name === 'table') {
      return (
        <ScrollView key={key} horizontal contentContainerStyle={tableStyles.page}>
          <View style={tableStyles.table}>{content}</View>
        </ScrollView>
      );
    }
    if (!marker) {
      const columns = columnsOf(element);
      const wide = columns > 1 && { flexGrow: columns, width: columns * CELL };
      return (
        <View key={key} style={[tableStyles[element.name] ?? { gap: spacing.space2 }, wide]}>
          {content}
        </View>
      );
    }
    return (
      <View key={key} style={{ flexDirection: 'row', gap: spacing.space2 }}>
        <AppText variant="subhead" tone="secondary">
          {marker}
        </AppText>
        <View style={{ flex: 1, gap: spacing.space2 }}>{content}</View>
      </View>
    );
  };

  return (
    <View style={{ gap: spacing.space3 }}>
      {runs(parse(html)).map((run, index) =>
        Array.isArray(run) ? paragraph(run, index) : block(run, index),
      )}
    </View>
  );
}

/** Wider ones are as wide as the page. */
const SMALL_PICTURE = 200;

function Picture({ address = '', label }: { address?: string; label?: string }) {
  const [size, setSize] = useState({ width: 0, height: 0 });
  useEffect(() => {
    const show = (width: number, height: number) => setSize({ width, height });
    if (address) Image.getSize(address, show, () => {});
  }, [address]);
  const { width, height } = size;
  if (!width || !height) return null;
  return (
    <Image
      source={{ uri: address }}
      accessibilityLabel={label}
      style={width < SMALL_PICTURE ? size : { width: '100%', aspectRatio: width / height }}
    />
  );
}

function parse(html: string): ChildNode[] {
  const { children } = parseDocument(html);
  DomUtils.getElementsByTagName('table', children).forEach(fillRows);
  return children;
}

/** Each row is laid out by itself: it gets an empty cell where one from above reaches into it. */
function fillRows(table: Element): void {
  const rows = DomUtils.getElementsByTagName('tr', runs(table.children).flat(), false);
  for (const row of rows) row.children = runs(row.children).flat();
  rows.forEach((row, index) => {
    let column = 0;
    for (const cell of row.children.filter(isTag)) {
      const { colspan = '', rowspan } = cell.attribs;
      for (const { children } of rows.slice(index + 1, index + Number(rowspan))) {
        children.splice(placeAt(column, children), 0, new Element('td', { colspan }));
      }
      column += columnsOf(cell);
    }
  });
}

const columnsOf = (cell: ChildNode) => (isTag(cell) && Number(cell.attribs.colspan)) || 1;

function placeAt(column: number, cells: readonly ChildNode[]): number {
  let end = 0;
  const place = cells.findIndex(cell => {
    end += columnsOf(cell);
    return end > column;
  });
  return place < 0 ? cells.length : place;
}

const asIs = (node: ChildNode) => node;
const isBlank = (node: ChildNode) => isText(node) && !node.data.trim();

/** Neighbouring inline nodes make one paragraph; blocks stand alone, wherever they are. */
function runs(nodes: ChildNode[], result: (Element | ChildNode[])[] = [], inside = asIs) {
  for (const node of nodes) {
    const last = result.at(-1);
    if (isTag(node) && BLOCKS.has(node.name)) {
      const { name, attribs, children } = node;
      result.push(inside === asIs ? node : new Element(name, attribs, children.map(inside)));
    } else if (isTag(node) && GROUPS.has(node.name)) {
      runs(node.children, result, inside);
    } else if (isTag(node) && holds(node, BLOCKS)) {
      // What stands in it stays bold, or a link. Blanks stay bare: between blocks they are nothing.
      const { name, attribs } = node;
      const within = (child: ChildNode) =>
        isBlank(child) ? child : inside(new Element(name, attribs, [child]));
      runs(node.children, result, within);
    } else if (Array.isArray(last)) last.push(inside(node));
    else if (!isBlank(node)) result.push([inside(node)]);
  }
  return result;
}

const holds = ({ children }: Element, names: ReadonlySet<string>) =>
  DomUtils.existsOne(({ name }) => names.has(name), children);

const createTableStyles = ({ colors, spacing }: AppTheme) => {
  const line = { borderWidth: StyleSheet.hairlineWidth, borderColor: colors.border.strong };
  const cell = { ...line, flexGrow: 1, width: CELL, gap: spacing.space1, padding: spacing.space2 };
  return StyleSheet.create({
    page: { minWidth: '100%' },
    table: { ...line, flexGrow: 1 },
    tr: { flexDirection: 'row' },
    th: cell,
    td: cell,
  });
};
