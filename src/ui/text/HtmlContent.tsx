/** Draws the HTML of articles and agreements as native texts. Scripts, styles and unknown tags' looks are left out. */
import { type ChildNode, type Element, isTag, isText } from 'domhandler';
import { parseDocument } from 'htmlparser2';
import { Fragment, type ReactNode } from 'react';
import { type StyleProp, type TextStyle, View } from 'react-native';
import { useAppTheme } from '../theme/theme';
import { AppText } from './AppText';
import { LinkText } from './LinkText';

const BLOCKS = new Set([
  ...['p', 'div', 'section', 'article', 'blockquote', 'ul', 'ol', 'li', 'table', 'tr'],
  ...['h1', 'h2', 'h3', 'h4', 'h5', 'h6'],
]);
const INVISIBLE = new Set(['script', 'style', 'head', 'title', 'template']);
const INLINE_STYLES: Record<string, TextStyle> = {
  b: { fontWeight: '600' },
  strong: { fontWeight: '600' },
  i: { fontStyle: 'italic' },
  em: { fontStyle: 'italic' },
  u: { textDecorationLine: 'underline' },
};

interface HtmlProps {
  html: string;
  /** Left out, links are plain text. */
  onLink?(address: string): void;
}

export function HtmlContent({ html, onLink }: HtmlProps) {
  const { spacing } = useAppTheme();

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
    const style = INLINE_STYLES[node.name];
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
    if (/^h[1-6]$/.test(element.name)) {
      return (
        <AppText key={key} variant="headline" accessibilityRole="header">
          {element.children.map(inline)}
        </AppText>
      );
    }
    const isList = element.name === 'ul' || element.name === 'ol';
    let number = 0;
    const content = runs(element.children).map((run, index) => {
      if (Array.isArray(run)) return paragraph(run, index);
      if (!isList) return block(run, index);
      number += 1;
      return block(run, index, element.name === 'ol' ? `${number}.` : '•');
    });
    if (!marker) {
      return (
        <View key={key} style={{ gap: spacing.space2 }}>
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
      {runs(parseDocument(html).children).map((run, index) =>
        Array.isArray(run) ? paragraph(run, index) : block(run, index),
      )}
    </View>
  );
}

/** Neighbouring inline nodes make one paragraph; blocks stand alone. */
function runs(nodes: ChildNode[]): (Element | ChildNode[])[] {
  const result: (Element | ChildNode[])[] = [];
  for (const node of nodes) {
    const last = result.at(-1);
    if (isTag(node) && (BLOCKS.has(node.name) || node.name === 'html' || node.name === 'body')) {
      result.push(node);
    } else if (Array.isArray(last)) last.push(node);
    else if (!isText(node) || node.data.trim()) result.push([node]);
  }
  return result;
}
