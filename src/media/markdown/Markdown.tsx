/** Draws Markdown as native texts. Tags are text, pictures are links: nothing loads by itself. */
import { type ReactNode, useMemo } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { stripFontTags } from '../../core/messages/preview';
import { isWebAddress } from '../../core/webAddress';
import { type AppTheme, LongText, useThemedStyles } from '../../ui';
import { ColouredCode } from './code/ColouredCode';
import { Link, type LinkHandlers, MessageText } from './MessageText';
import { type MarkdownNode, readMarkdown } from './markdownTree';

interface Props {
  source: string;
  /** Left out, links are plain text. */
  links?: LinkHandlers;
  /** As inside a card: font tags stay, and code has no colours. */
  isPlain?: boolean;
}

export function Markdown({ source, links, isPlain = false }: Props) {
  const styles = useThemedStyles(createStyles);
  const { nodes, rest } = useMemo(
    () => readMarkdown(isPlain ? source : stripFontTags(source)),
    [source, isPlain],
  );
  return (
    <View style={styles.blocks}>
      {drawAll(nodes, { styles, links, isPlain })}
      {rest !== '' && (
        <Text style={styles.text}>
          <LongText text={rest} />
        </Text>
      )}
    </View>
  );
}

interface Looks {
  styles: ReturnType<typeof createStyles>;
  links?: LinkHandlers;
  isPlain?: boolean;
}

const drawAll = (nodes: readonly MarkdownNode[], looks: Looks): ReactNode[] =>
  nodes.map((node, index) => draw(node, index, looks));

function draw({ token, children }: MarkdownNode, key: number, looks: Looks): ReactNode {
  const { styles, links } = looks;
  const inside = () => drawAll(children, looks);
  switch (token.type) {
    case 'inline':
      return (
        <Text key={key} style={styles.text}>
          {inside()}
        </Text>
      );
    case 'heading_open':
      return (
        <Text key={key} accessibilityRole="header" style={[styles.text, headingStyle(token.tag)]}>
          {children.map(({ children: texts }) => drawAll(texts, looks))}
        </Text>
      );
    case 'blockquote_open':
      return (
        <View key={key} style={[styles.blocks, styles.quote]}>
          {inside()}
        </View>
      );
    case 'bullet_list_open':
    case 'ordered_list_open':
      return (
        <View key={key} style={styles.list}>
          {inside()}
        </View>
      );
    case 'list_item_open':
      return (
        <View key={key} style={styles.item}>
          <Text style={styles.text}>{token.info ? `${token.info}.` : '•'}</Text>
          <View style={[styles.list, styles.itemContent]}>{inside()}</View>
        </View>
      );
    case 'fence':
    case 'code_block':
      return (
        <View key={key} style={styles.codeBlock}>
          <Text style={[styles.text, styles.code]}>
            <ColouredCode
              code={token.content.replace(/\n$/, '')}
              info={looks.isPlain ? '' : token.info}
            />
          </Text>
        </View>
      );
    case 'hr':
      return <View key={key} style={styles.rule} />;
    case 'table_open':
      return (
        <ScrollView key={key} horizontal>
          <View style={styles.table}>{inside()}</View>
        </ScrollView>
      );
    case 'tr_open':
      return (
        <View key={key} style={styles.tableRow}>
          {inside()}
        </View>
      );
    case 'th_open':
    case 'td_open':
      return (
        <View key={key} style={styles.cell}>
          {inside()}
        </View>
      );

    case 'text':
      return <MessageText key={key} text={token.content} links={links} />;
    case 'softbreak':
    case 'hardbreak':
      return '\n';
    case 'code_inline':
      return (
        <Text key={key} style={styles.inlineCode}>
          <LongText text={token.content} />
        </Text>
      );
    case 'strong_open':
    case 'em_open':
    case 's_open':
      return (
        <Text key={key} style={styles[token.type]}>
          {inside()}
        </Text>
      );
    case 'link_open':
    case 'image': {
      const address = String(token.attrGet(token.type === 'image' ? 'src' : 'href') ?? '');
      const text = drawAll(children, { styles });
      if (!links || !isWebAddress(address)) return text;
      return (
        <Link key={key} address={address} isUnderlined {...links}>
          {text.length > 0 ? text : address}
        </Link>
      );
    }
    default:
      // Paragraphs and the halves of a table are their content.
      return children.length > 0 ? inside() : token.content;
  }
}

const HEADING_SIZES: Readonly<Record<string, number>> = { h1: 20, h2: 18, h3: 16, h4: 15 };

function headingStyle(tag: string) {
  const fontSize = HEADING_SIZES[tag] ?? 14;
  return { fontSize, lineHeight: fontSize * 1.5, fontWeight: '700' as const };
}

const createStyles = ({ colors, fontFamilies, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    blocks: { gap: spacing.space2 },
    text: { fontSize: 14, lineHeight: 21, color: colors.text.primary },
    quote: {
      // Deep inside each other they get wider than the bubble.
      overflow: 'hidden',
      paddingLeft: spacing.space2,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border.default,
      borderLeftWidth: 3,
      borderLeftColor: colors.action.accent,
      backgroundColor: colors.background.subtle,
    },
    list: { gap: spacing.space1 },
    item: { flexDirection: 'row', gap: spacing.space2 },
    itemContent: { flexShrink: 1 },
    codeBlock: {
      padding: spacing.space2,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border.default,
      borderRadius: radii.sm,
      backgroundColor: colors.background.selected,
    },
    code: { fontFamily: fontFamilies.code },
    inlineCode: {
      paddingHorizontal: 3,
      borderRadius: radii.xs,
      fontFamily: fontFamilies.code,
      backgroundColor: colors.background.selected,
    },
    // The usual border colour can't be seen on a dark bubble.
    rule: { height: StyleSheet.hairlineWidth, backgroundColor: colors.text.disabled },
    table: {
      borderWidth: StyleSheet.hairlineWidth,
      borderBottomWidth: 0,
      borderColor: colors.text.disabled,
    },
    tableRow: {
      flexDirection: 'row',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderColor: colors.text.disabled,
    },
    cell: { width: 96, padding: spacing.space2 },
    strong_open: { fontWeight: '700' },
    em_open: { fontStyle: 'italic' },
    s_open: { textDecorationLine: 'line-through' },
  });
