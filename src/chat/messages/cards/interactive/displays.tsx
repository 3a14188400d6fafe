/** The elements of a card that show something and ask for nothing. */
import { useEffect, useState } from 'react';
import { Image, Pressable, StyleSheet, View } from 'react-native';
import { openCardUrl } from '../../../../core/navigation/navigation';
import { AppText, type AppTheme, useThemedStyles } from '../../../../ui';
import { CardImage } from './CardImage';
import { inPlace } from './inPlace';
import type { Article, ElementOf, Picture } from './model';

export function Tags({ tags }: { tags: readonly string[] }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.tags}>
      {inPlace(tags, tag => (
        <AppText variant="caption" style={styles.tag}>
          {tag}
        </AppText>
      ))}
    </View>
  );
}

/** A picture one pixel wide must not make the card endless. */
const NARROWEST = 0.25;

/** As wide as the card, and as high as that makes it. */
export function WholePicture({ address, label }: Picture) {
  const styles = useThemedStyles(createStyles);
  const [aspectRatio, setAspectRatio] = useState(1.5);
  useEffect(() => {
    if (address === undefined) return;
    Image.getSize(
      address,
      (width, height) => {
        if (width > 0 && height > 0) setAspectRatio(Math.max(NARROWEST, width / height));
      },
      () => {},
    );
  }, [address]);
  return <CardImage address={address} label={label} style={[styles.whole, { aspectRatio }]} />;
}

export function Pictures({ pictures }: ElementOf<'pictures'>) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.pictures}>
      {inPlace(pictures, picture => (
        <CardImage {...picture} style={styles.tile} />
      ))}
    </View>
  );
}

export function News({ articles }: ElementOf<'news'>) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.list}>
      {inPlace(articles, (article, place) => (
        <NewsItem {...article} isLead={place === 0} />
      ))}
    </View>
  );
}

function NewsItem({ title, summary, cover, link, isLead }: Article & { isLead: boolean }) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      disabled={link === undefined}
      onPress={() => openCardUrl(link ?? '')}
      style={({ pressed }) => [isLead ? styles.list : styles.article, pressed && styles.pressed]}
    >
      {cover !== undefined && (
        <CardImage
          address={cover}
          label={`${title}封面`}
          style={isLead ? styles.cover : styles.thumbnail}
        />
      )}
      <AppText variant={isLead ? 'callout' : 'footnote'} style={isLead ? styles.bold : styles.rest}>
        {title}
      </AppText>
      {isLead && summary !== '' && (
        <AppText variant="footnote" tone="secondary">
          {summary}
        </AppText>
      )}
    </Pressable>
  );
}

export function People({ people }: ElementOf<'people'>) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.list}>
      {inPlace(people, ({ name, avatar }) => (
        <View style={styles.row}>
          <CardImage address={avatar} style={styles.avatar} />
          <AppText variant="subhead" style={styles.rest}>
            {name}
          </AppText>
        </View>
      ))}
    </View>
  );
}

export function Table({ head, rows }: ElementOf<'table'>) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.table}>
      {inPlace(head ? [head, ...rows] : rows, (cells, place) => (
        <View style={[styles.tableRow, place > 0 && styles.ruled, cells === head && styles.head]}>
          {inPlace(cells, cell => (
            <AppText variant="caption" style={styles.cell}>
              {cell}
            </AppText>
          ))}
        </View>
      ))}
    </View>
  );
}

export function Chart({ title, bars }: ElementOf<'chart'>) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.list}>
      <AppText variant="caption" tone="secondary">
        {title}
      </AppText>
      {inPlace(bars, ({ label, percent }) => (
        <View role="img" aria-label={`${label} ${percent}`} style={styles.row}>
          <AppText variant="tab" tone="secondary" numberOfLines={1} style={styles.barLabel}>
            {label}
          </AppText>
          <View style={styles.track}>
            <View style={[styles.bar, { width: `${percent}%` }]} />
          </View>
        </View>
      ))}
    </View>
  );
}

const createStyles = ({ name, colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    list: { gap: spacing.space2 },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    rest: { flex: 1 },
    bold: { fontWeight: '600' },
    pressed: { opacity: 0.8 },
    tags: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.space1 },
    // The layout's own blue, which can't be read on a dark card.
    tag: {
      paddingHorizontal: 6,
      paddingVertical: 2,
      borderRadius: radii.xs,
      backgroundColor: 'rgba(51, 112, 255, 0.1)',
      color: name === 'dark' ? colors.action.accent : '#3370ff',
    },
    whole: { width: '100%', borderRadius: radii.sm },
    pictures: { flexDirection: 'row', gap: 6 },
    tile: { flexShrink: 0, width: 70, height: 70, borderRadius: radii.sm },
    cover: { width: '100%', height: 150, borderRadius: radii.sm },
    article: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2, minHeight: 48 },
    thumbnail: { width: 48, height: 48, borderRadius: radii.xs },
    avatar: { width: 24, height: 24, borderRadius: 12 },
    table: {
      overflow: 'hidden',
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border.default,
      borderRadius: radii.xs,
    },
    tableRow: { flexDirection: 'row' },
    ruled: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.border.default },
    head: { backgroundColor: colors.background.subtle },
    cell: { flex: 1, minWidth: 0, padding: 6 },
    barLabel: { width: 52 },
    track: { flex: 1, height: 8, borderRadius: 4, backgroundColor: colors.background.selected },
    bar: { height: 8, borderRadius: 4, backgroundColor: colors.action.accent },
  });
