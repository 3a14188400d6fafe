/** An interactive card, written in the card JSON 2.0 layout. */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { openCardUrl } from '../../../../core/navigation/navigation';
import { AppText, type AppTheme, useThemedStyles } from '../../../../ui';
import { LinkText } from '../../../../ui/text/LinkText';
import { CARD_WIDTH, CardPanel } from '../CardPanel';
import { CardElements, IconText } from './CardElements';
import { CardImage } from './CardImage';
import { Tags } from './displays';
import { boxStyle, layoutStyle } from './layoutStyle';
import type { CardAction, Header } from './model';
import { readCard } from './readCard';
import { useReports } from './useReports';

interface Props {
  content: string;
  onAction?(action: CardAction): void;
}

export function FeishuCard({ content, ...props }: Props) {
  const styles = useThemedStyles(createStyles);
  const onAction = useReports(props.onAction);
  const card = useMemo(() => readCard(content), [content]);
  if (!card) {
    return (
      <CardPanel style={styles.width}>
        <AppText variant="footnote" tone="secondary">
          卡片内容无法显示
        </AppText>
      </CardPanel>
    );
  }
  const { header, body, link } = card;
  // Beside its sender a card has less room than its usual width anyway.
  const fills = card.fillsWidth && card.isCentred;
  return (
    <CardPanel
      style={[
        styles.frame,
        styles.width,
        card.isCentred && styles.centred,
        fills && styles.fullWidth,
      ]}
    >
      {header && <CardHeader header={header} />}
      <View style={[styles.body, layoutStyle(body)]}>
        <CardElements
          elements={body.elements}
          style={body.isRow ? styles.share : styles.fullWidth}
          onAction={onAction}
        />
      </View>
      {link !== undefined && (
        <LinkText onPress={() => openCardUrl(link)} style={styles.link}>
          打开卡片链接
        </LinkText>
      )}
    </CardPanel>
  );
}

function CardHeader({ header }: { header: Header }) {
  const styles = useThemedStyles(createStyles);
  const { icon, title, subtitle, tags } = header;
  return (
    <View style={[styles.header, boxStyle(header)]}>
      <View style={styles.titleRow}>
        {icon?.picture !== undefined && <CardImage address={icon.picture} style={styles.icon} />}
        {icon && icon.picture === undefined && <IconText text={icon.text} />}
        {title !== '' && <AppText style={styles.title}>{title}</AppText>}
      </View>
      {subtitle !== '' && (
        <AppText variant="caption" tone="secondary">
          {subtitle}
        </AppText>
      )}
      {tags.length > 0 && <Tags tags={tags} />}
    </View>
  );
}

const PADDING = 14;

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    frame: { gap: 0, padding: 0, overflow: 'hidden' },
    width: { width: CARD_WIDTH, maxWidth: '100%' },
    centred: { alignSelf: 'center' },
    fullWidth: { width: '100%' },
    share: { flex: 1, minWidth: 0 },
    header: {
      gap: spacing.space1,
      padding: PADDING,
      backgroundColor: colors.background.accentSoft,
    },
    titleRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    icon: { width: 24, height: 24, borderRadius: radii.xs },
    title: { flexShrink: 1, lineHeight: 23, fontWeight: '600' },
    body: { gap: 10, padding: PADDING },
    link: { paddingHorizontal: PADDING, paddingBottom: PADDING },
  });
