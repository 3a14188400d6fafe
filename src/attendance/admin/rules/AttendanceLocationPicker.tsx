import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AddressLine } from '../../../media/location/AddressLine';
import { DEFAULT_POSITION, MapView } from '../../../media/location/MapView';
import { coordinateText } from '../../../media/location/places';
import { useAddress } from '../../../media/location/useAddress';
import { locationService } from '../../../platform/privacy/location';
import type { Coordinates } from '../../../platform/privacy/location.types';
import { ActionBar, Button, Screen, ScreenHeader } from '../../../ui';
import { Overlay } from '../../../ui/overlays/Overlay';
import { spacing } from '../../../ui/theme/theme';

interface LocationPickerProps {
  /** As they were typed. */
  latitude?: string;
  longitude?: string;
  onConfirm(latitude: string, longitude: string, address: string): void;
  onClose(): void;
}

const TITLE = '选择打卡地点';

export function AttendanceLocationPicker(props: LocationPickerProps) {
  const latitude = degrees(props.latitude, 90);
  const longitude = degrees(props.longitude, 180);
  // Nobody drags a map to another city, and the office is rather where the phone is than in Beijing.
  const here = useQuery({
    queryKey: ['attendance', 'here'],
    queryFn: findPhone,
    enabled: latitude === undefined && longitude === undefined,
    retry: false,
  });
  const start = here.data ?? DEFAULT_POSITION;
  const [chosen, setChosen] = useState<Coordinates>();
  const point = chosen ?? {
    latitude: latitude ?? start.latitude,
    longitude: longitude ?? start.longitude,
  };
  const address = useAddress(point, { asksMap: true }) ?? coordinateText(point);
  const confirm = () => props.onConfirm(written(point.latitude), written(point.longitude), address);
  return (
    <Overlay visible title={TITLE} onClose={props.onClose} style={null}>
      <Screen safeArea={false}>
        <ScreenHeader title={TITLE} />
        <MapView center={point} onSettle={setChosen} />
        <View style={styles.address}>
          <AddressLine address={address} />
        </View>
        <ActionBar>
          <Button type="secondary" title="取消" onPress={props.onClose} />
          <Button title="确定选点" onPress={confirm} />
        </ActionBar>
      </Screen>
    </Overlay>
  );
}

/** Null where the person would have to be asked first. */
const findPhone = async () =>
  (await locationService.isAllowed())
    ? locationService.current({ timeout: 10_000, maxAge: 60_000 })
    : null;

/** 0 is what an empty field comes to, not a place. */
function degrees(text: string | undefined, most: number): number | undefined {
  const value = Number(text);
  return value && Math.abs(value) <= most ? value : undefined;
}

/** Six decimals are a hand's breadth. */
const written = (value: number) => String(Number(value.toFixed(6)));

const styles = StyleSheet.create({ address: { padding: spacing.space4 } });
