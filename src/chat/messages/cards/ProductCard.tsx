import { useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import type { ProductCardExtra } from '../../../core/messages/cards';
import { openCardUrl } from '../../../core/navigation/navigation';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';
import { CardPanel } from './CardPanel';

export function ProductCard({
  card,
  onLongPress,
}: {
  card: ProductCardExtra;
  onLongPress?(): void;
}) {
  const styles = useThemedStyles(createStyles);
  const { name, price, image } = card;
  const [failedImage, setFailedImage] = useState('');
  return (
    <CardPanel
      onPress={image ? () => openCardUrl(image) : undefined}
      onLongPress={onLongPress}
      style={styles.card}
    >
      {image && image !== failedImage ? (
        <Image
          source={{ uri: image }}
          onError={() => setFailedImage(image)}
          style={styles.picture}
        />
      ) : (
        <View style={styles.picture}>
          <AppText variant="title1">🛍️</AppText>
        </View>
      )}
      <View style={styles.texts}>
        <AppText variant="bodyMedium" numberOfLines={1}>
          {name || '商品'}
        </AppText>
        <View style={styles.priceRow}>
          {price !== undefined && (
            <AppText variant="headline" tone="danger" numberOfLines={1} style={styles.price}>
              ¥{price}
            </AppText>
          )}
          <AppText variant="caption" tone="tertiary" style={styles.tag}>
            商品
          </AppText>
        </View>
      </View>
    </CardPanel>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: { flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    picture: {
      width: 56,
      height: 56,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.md,
      backgroundColor: colors.background.grouped,
    },
    texts: { flexShrink: 1, gap: spacing.space1 },
    priceRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    price: { flexShrink: 1 },
    tag: {
      paddingHorizontal: spacing.space1,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.text.disabled,
      borderRadius: radii.xs,
    },
  });
