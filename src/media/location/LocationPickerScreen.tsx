/** Picks a place to send: where the phone is, or wherever the map is moved. */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { latest } from '../../core/async/latest';
import { useHandBack } from '../../core/navigation/results';
import type { Coordinates } from '../../platform/privacy/location.types';
import {
  type AppTheme,
  Button,
  confirm,
  IconButton,
  LoadingState,
  Screen,
  showToast,
  useAction,
  useThemedStyles,
} from '../../ui';
import { AddressLine } from './AddressLine';
import { locate } from './locate';
import { DEFAULT_POSITION, MapView } from './MapView';
import { addressAt, useAddress } from './useAddress';

export function LocationPickerScreen() {
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  const navigation = useNavigation();
  const handBack = useHandBack('ChatRoom');
  /** Undefined until the first attempt to locate has ended. */
  const [center, setCenter] = useState<Coordinates>();
  const [fix, setFix] = useState<Coordinates>();
  const [isRefused, setIsRefused] = useState(false);
  const address = useAddress(center ?? DEFAULT_POSITION);
  const [choices] = useState(latest);
  const send = useAction(
    async (place: Coordinates) => ({ ...place, address: await addressAt(place) }),
    {
      failure: '发送失败',
      // A second tap, while the screen slides away, would send it again.
      onDone: locationData => navigation.isFocused() && handBack({ locationData }),
    },
  );

  const findPhone = async () => {
    const isNewest = choices.begin();
    const found = (await askToLocate()) ? await locate() : 'refused';
    const place = typeof found === 'string' ? undefined : found;
    if (found === 'unknown') showToast('定位失败');
    setFix(place);
    // The map has been moved meanwhile: that place is the one to send.
    if (!isNewest()) return;
    setIsRefused(found === 'refused');
    setCenter(current => place ?? current ?? DEFAULT_POSITION);
  };
  const onOpen = useEffectEvent(findPhone);
  useEffect(() => void onOpen(), []);

  if (!center) {
    return (
      <Screen safeArea={false}>
        <LoadingState size="large" text="正在定位..." style={styles.locating} />
      </Screen>
    );
  }
  return (
    <Screen safeArea={false} reachesEdge>
      <MapView
        center={center}
        dot={fix}
        onSettle={place => {
          choices.cancel();
          setCenter(place);
          setIsRefused(false);
        }}
      />
      <View style={styles.relocate}>
        <IconButton
          icon="crosshairs-gps"
          size={24}
          accessibilityLabel="重新定位"
          onPress={findPhone}
        />
      </View>
      <View style={[styles.card, { bottom: bottom + 16 }]}>
        <AddressLine address={isRefused ? '未授权位置权限' : (address ?? '正在获取位置...')} />
        <Button title="发送" loading={send.isBusy} onPress={() => send.run(center)} />
      </View>
    </Screen>
  );
}

const askToLocate = () =>
  confirm(
    '位置权限说明',
    '发送位置消息需要使用定位，用于获取您主动选择的当前位置并发送给聊天对象。',
    {
      confirmText: '继续授权',
      cancelText: '暂不授权',
    },
  );

const createStyles = ({ colors, edge, radii, shadows, spacing }: AppTheme) => {
  const floating = {
    position: 'absolute',
    right: spacing.space4,
    ...edge,
    backgroundColor: colors.surface.primary,
    ...shadows.low,
  } as const;
  return StyleSheet.create({
    locating: { flex: 1, flexDirection: 'column' },
    relocate: { ...floating, top: spacing.space4, overflow: 'hidden', borderRadius: radii.full },
    card: {
      ...floating,
      left: spacing.space4,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.space3,
      padding: spacing.space3,
      borderRadius: radii.lg,
    },
  });
};
