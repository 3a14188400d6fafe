import { useFocusEffect } from '@react-navigation/native';
import { type ReactNode, useCallback, useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { onReturnToForeground } from '../../core/device/foreground';
import { permissions } from '../../core/device/permissions';
import { CodeCamera, hasBackCamera } from '../../platform/recognition/codeReader';
import { IconButton } from '../../ui';
import { immersiveColors, spacing } from '../../ui/theme/theme';
import { ScanFrame } from './ScanFrame';

interface Props {
  /** Called again and again while a code is in view. */
  onCode(text: string): void;
  /** There is no camera, or it may not be used. */
  onUnavailable?(): void;
  /** Keeps the camera off, and its question for the permission away. */
  isOff?: boolean;
  /** Buttons of the top bar. */
  left?: ReactNode;
  right?: ReactNode;
  /** Fills what is below the top bar. */
  children?: ReactNode;
}

/** A whole screen that looks for QR codes. The camera runs while the screen is in front. */
export function CodeScanner({
  onCode,
  onUnavailable,
  isOff = false,
  left,
  right,
  children,
}: Props) {
  const [camera, setCamera] = useState<'off' | 'on' | 'unavailable'>('off');
  const [isTorchOn, setIsTorchOn] = useState(false);

  useFocusEffect(
    useCallback(() => {
      if (isOff) return;
      let isInFront = true;
      void askForCamera().then(may => isInFront && setCamera(may ? 'on' : 'unavailable'));
      return () => {
        isInFront = false;
        setCamera('off');
        setIsTorchOn(false);
      };
    }, [isOff]),
  );

  const tellUnavailable = useEffectEvent(() => onUnavailable?.());
  useEffect(() => {
    if (camera === 'unavailable') tellUnavailable();
  }, [camera]);

  // It may have been allowed in the settings meanwhile.
  useEffect(() => {
    if (camera !== 'unavailable') return;
    return onReturnToForeground(async () => {
      if (await permissions.check('CAMERA')) setCamera(now => (now === 'off' ? now : 'on'));
    });
  }, [camera]);

  return (
    <View style={styles.screen}>
      {camera === 'on' && (
        <CodeCamera
          isTorchOn={isTorchOn}
          onCode={onCode}
          onError={() => setCamera('unavailable')}
        />
      )}
      {!isOff && (
        <ScanFrame
          isScanning={camera === 'on'}
          hint={
            camera === 'unavailable' ? '相机不可用或未获授权' : '将二维码放入框内，即可自动扫描'
          }
          onOpenSettings={camera === 'unavailable' ? permissions.openSettings : undefined}
        />
      )}
      <SafeAreaView edges={['top']}>
        <View style={styles.bar}>
          <View style={styles.left}>{left}</View>
          {right}
          {camera === 'on' && hasBackCamera && (
            <IconButton
              icon={isTorchOn ? 'flash' : 'flash-off'}
              color={immersiveColors.text}
              accessibilityLabel={isTorchOn ? '关闭闪光灯' : '打开闪光灯'}
              onPress={() => setIsTorchOn(!isTorchOn)}
            />
          )}
        </View>
      </SafeAreaView>
      {children}
    </View>
  );
}

async function askForCamera(): Promise<boolean> {
  try {
    return (await permissions.request('CAMERA')) === 'granted';
  } catch {
    return false;
  }
}

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden', backgroundColor: immersiveColors.background },
  bar: { flexDirection: 'row', alignItems: 'center', minHeight: 56, padding: spacing.space2 },
  left: { flex: 1, flexDirection: 'row' },
});
