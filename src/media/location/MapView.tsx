import { StyleSheet, View } from 'react-native';
import { APP_CONFIG } from '../../core/config';
import { useSidewaysDrags } from '../../core/navigation/useSidewaysDrags';
import LeafletMap from '../../platform/pages/LeafletMap';
import type { MapProps } from '../../platform/pages/map.types';
import { Icon } from '../../ui/icons/Icon';
import { palette, useAppTheme } from '../../ui/theme/theme';

/** Beijing: where a map begins that knows no better. */
export const DEFAULT_POSITION = { latitude: 39.908823, longitude: 116.39747 };

const PIN = 44;

/** A map that fills its parent. With `onSettle` it is for choosing a place, under a fixed pin. */
export function MapView(props: Omit<MapProps, 'tileUrl' | 'isDark'>) {
  const { name } = useAppTheme();
  useSidewaysDrags();
  return (
    <View style={styles.map}>
      <LeafletMap
        {...props}
        tileUrl={`${APP_CONFIG.map.url}/tiles/{z}/{x}/{y}`}
        isDark={name === 'dark'}
        dom={{ scrollEnabled: false }}
      />
      {props.onSettle && (
        <View style={styles.pin}>
          <Icon name="map-marker" size={PIN} color={palette.danger} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  map: { flex: 1 },
  pin: {
    position: 'absolute',
    left: '50%',
    bottom: '50%',
    marginLeft: -PIN / 2,
    // The glyph's tip stands a twelfth above its edge.
    marginBottom: -PIN / 12,
    pointerEvents: 'none',
  },
});
