import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { type AppTheme, Screen, useThemedStyles } from '../../ui';
import { AddressLine } from './AddressLine';
import { MapView } from './MapView';

export function LocationDetailScreen({ address, ...params }: ScreenProps<'LocationDetail'>) {
  const styles = useThemedStyles(createStyles);
  const place = { latitude: params.latitude, longitude: params.longitude };
  return (
    <Screen safeArea={false}>
      <MapView center={place} marker={{ ...place, title: address }} />
      <View style={styles.bar}>
        <AddressLine address={address} />
      </View>
    </Screen>
  );
}

const createStyles = ({ colors, edge, radii, shadows, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      position: 'absolute',
      top: spacing.space4,
      left: spacing.space4,
      right: spacing.space4,
      padding: spacing.space3,
      borderRadius: radii.lg,
      ...edge,
      backgroundColor: colors.surface.primary,
      ...shadows.low,
    },
  });
