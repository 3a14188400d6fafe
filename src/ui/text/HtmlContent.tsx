/** Draws the HTML of articles and agreements as native texts. Scripts, styles and unknown tags' looks are left out. */
import { type ChildNode, type Element, isTag, isText } from 'domhandler';
import { Fragment, type ReactNode, useEffect, useState } from 'react';
import { Image, ScrollView, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { sideways } from '../lists/sideways';
import { type AppTheme, useThemedStyles } from '../theme/theme';
import { AppText } from './AppText';
import { columnsOf, parseHtml, partsOf } from './htmlBlocks';
import { LinkText } from './LinkText';

const INLINE_STYLES: Record<string, TextStyle> = {
  b: { fontWeight: '600' },
  strong: { fontWeight: '600' },
  i: { fontStyle: 'italic' },
  em: { fontStyle: 'italic' },
  u: { textDecorationLine: 'underline' },
};

const PLAIN = { variant: 'subhead', tone: 'secondary' } as const;
const HEADING = { variant: 'headline', tone: 'primary' } as const;
type Look = typeof PLAIN | typeof HEADING;

interface HtmlProps {
  html: string;
  /** Left out, links are plain text. */
  onLink?(address: string): void;
}

export function HtmlContent({ html, onLink }: HtmlProps) {
  const styles = useThemedStyles(createStyles);

  const inline = (node: ChildNode, key: number): ReactNode => {
    if (isText(node)) return node.data.replace(/\s+/g, ' ');
    if (!isTag(node)) return null;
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
    const style = INLINE_STYLES[node.name];
    if (!style) return <Fragment key={key}>{children}</Fragment>;
    // The rest of its look is that of the heading or the link around it.
    return (
      <Text key={key} style={style}>
        {children}
      </Text>
    );
  };

  const paragraph = (nodes: ChildNode[], key: number, look: Look) => (
    <AppText key={key} {...look} accessibilityRole={look === HEADING ? 'header' : undefined}>
      {nodes.map(inline)}
    </AppText>
  );

  const content = (nodes: ChildNode[], look: Look = PLAIN) =>
    partsOf(nodes).map((part, index) =>
      Array.isArray(part) ? paragraph(part, index, look) : block(part, index, look),
    );

  const block = (element: Element, key: number, look: Look): ReactNode => {
    const { name, attribs, children } = element;
    switch (name) {
      case 'img':
        return <Picture key={key} address={attribs.src} label={attribs.alt} />;
      case 'ul':
      case 'ol':
        return (
          <View key={key} style={styles.block}>
            {items(element)}
          </View>
        );
      case 'table':
        return (
          <ScrollView key={key} {...sideways} contentContainerStyle={styles.page}>
            <View style={styles.table}>{content(children)}</View>
          </ScrollView>
        );
      case 'tr':
        return (
          <View key={key} style={styles.row}>
            {content(children)}
          </View>
        );
      case 'th':
      case 'td': {
        const columns = columnsOf(element);
        const size = { flexGrow: columns, width: columns * CELL };
        return (
          <View key={key} style={[styles.cell, size]}>
            {content(children)}
          </View>
        );
      }
      default:
        return (
          <View key={key} style={styles.block}>
            {content(children, /^h[1-6]$/.test(name) ? HEADING : look)}
          </View>
        );
    }
  };

  const items = ({ name, attribs, children }: Element) => {
    let number = (Number(attribs.start) || 1) - 1;
    return partsOf(children).map((part, index) => {
      if (Array.isArray(part)) return paragraph(part, index, PLAIN);
      // A list within the list: indented, but no item of it.
      if (part.name !== 'li') return item(' ', [part], index);
      number += 1;
      return item(name === 'ol' ? `${number}.` : '•', part.children, index);
    });
  };

  const item = (marker: string, nodes: ChildNode[], key: number) => (
    <View key={key} style={styles.item}>
      <AppText {...PLAIN}>{marker}</AppText>
      <View style={[styles.block, styles.besideMarker]}>{content(nodes)}</View>
    </View>
  );

  return <View style={styles.article}>{content(parseHtml(html))}</View>;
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

/** So wide is each column of a table at least. */
const CELL = 96;

const createStyles = ({ colors, spacing }: AppTheme) => {
  const line = { borderWidth: StyleSheet.hairlineWidth, borderColor: colors.border.strong };
  return StyleSheet.create({
    article: { gap: spacing.space3 },
    block: { gap: spacing.space2 },
    item: { flexDirection: 'row', gap: spacing.space2 },
    besideMarker: { flex: 1 },
    page: { minWidth: '100%' },
    table: { ...line, flexGrow: 1 },
    row: { flexDirection: 'row' },
    cell: { ...line, gap: spacing.space1, padding: spacing.space2 },
  });
};
