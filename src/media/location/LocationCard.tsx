import { StyleSheet, View } from 'react-native';
import type { Coordinates } from '../../platform/privacy/location.types';
import { type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { CachedImage } from '../views/CachedImage';
import { AddressLine } from './AddressLine';
import { getStaticMapUrl } from './places';

const MAP = { width: 200, height: 120 };

/** A place as a message shows it. Another client may have sent the address alone. */
export function LocationCard(props: Partial<Coordinates> & { address: string }) {
  const { latitude, longitude, address } = props;
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.card}>
      <View style={styles.map}>
        {latitude !== undefined && longitude !== undefined ? (
          <CachedImage
            resizeMode="cover"
            uri={getStaticMapUrl(latitude, longitude)}
            style={StyleSheet.absoluteFill}
          />
        ) : (
          <Icon name="map-marker" size={36} color={colors.icon.secondary} />
        )}
      </View>
      <View style={styles.address}>
        <AddressLine address={address} isSmall />
      </View>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      width: MAP.width,
      overflow: 'hidden',
      borderWidth: 1,
      borderColor: colors.border.default,
      borderRadius: radii.lg,
      backgroundColor: colors.chat.receivedBubble,
    },
    map: {
      height: MAP.height,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.background.subtle,
    },
    address: { padding: spacing.space2 },
  });
