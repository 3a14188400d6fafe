/** Draws Markdown as native texts. Tags are text, pictures are links: nothing loads by itself. */
import { type ReactNode, useMemo } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { stripFontTags } from '../../core/messages/preview';
import { isWebAddress } from '../../core/webAddress';
import { withWideTabs } from '../../platform/screen/tabsInText';
import { type AppTheme, LongText, sideways, useThemedStyles } from '../../ui';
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
        <ListItem key={key} mark={token.info ? `${token.info}.` : '•'}>
          {inside()}
        </ListItem>
      );
    case 'fence':
    case 'code_block':
      return (
        <View key={key} style={styles.codeBlock}>
          <Text style={[styles.text, styles.code]}>
            <ColouredCode
              code={withWideTabs(token.content.replace(/\n$/, ''))}
              info={looks.isPlain ? '' : token.info}
            />
          </Text>
        </View>
      );
    case 'hr':
      return <View key={key} style={styles.rule} />;
    case 'table_open':
      return (
        <ScrollView key={key} {...sideways}>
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

/**
 * The mark stands in a margin. In a row a phone would lay the content out twice, and so again at
 * each level: twenty lists in one another would take it minutes.
 */
function ListItem({ mark, children }: { mark: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const { fontScale } = useWindowDimensions();
  const margin = Math.max(DOT_WIDTH, (mark.length + 1) * DIGIT_WIDTH);
  return (
    <View
      style={[styles.list, { paddingLeft: margin * fontScale, minHeight: LINE_HEIGHT * fontScale }]}
    >
      <Text style={[styles.text, styles.mark]}>{mark}</Text>
      {children}
    </View>
  );
}

const LINE_HEIGHT = 21;
/** With the gap behind it. Some fonts give the dot the width of a Chinese character. */
const DOT_WIDTH = 20;
const DIGIT_WIDTH = 8;

const HEADING_SIZES: Readonly<Record<string, number>> = { h1: 20, h2: 18, h3: 16, h4: 15 };

function headingStyle(tag: string) {
  const fontSize = HEADING_SIZES[tag] ?? 14;
  return { fontSize, lineHeight: fontSize * 1.5, fontWeight: '700' as const };
}

const createStyles = ({ colors, fontFamilies, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    blocks: { gap: spacing.space2 },
    text: { fontSize: 14, lineHeight: LINE_HEIGHT, color: colors.text.primary },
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
    mark: { position: 'absolute', left: 0 },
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
