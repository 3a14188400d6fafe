import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, Keyboard, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import type { ScreenProps } from '../../core/navigation/routes';
import { useTCPConnection } from '../../im/connection/coordinator';
import { CodeScanner } from '../../media/scan/CodeScanner';
import { readCodeFromAlbum } from '../../media/scan/readCode';
import { Button, IconButton, useDismiss, useIsOpen } from '../../ui';
import { immersiveColors, spacing } from '../../ui/theme/theme';
import { CodeField } from './CodeField';
import { followLink } from './followLink';
import { ScanResultCard } from './ScanResultCard';
import { classifyExternalContent, type ExternalContent, parseQrLink } from './scanned';

export function ScanScreen({ initialContent }: ScreenProps<'Scan'>) {
  const navigation = useNavigation();
  const isOpen = useIsOpen();
  useTCPConnection();
  // One text at a time: the camera reports the same code many times before the next drawing.
  const isHandling = useRef(false);
  const [result, setResult] = useState<ExternalContent>();
  const [isTyping, setIsTyping] = useState(false);
  const [isWaiting, setIsWaiting] = useState(false);
  // Whoever brings a code along is asked for the camera only when they go on to scan.
  const [wantsCamera, setWantsCamera] = useState(!initialContent);

  const scanOn = () => {
    isHandling.current = false;
    setResult(undefined);
    setWantsCamera(true);
  };
  const stopTyping = () => {
    Keyboard.dismiss();
    setIsTyping(false);
  };
  useDismiss(isTyping, stopTyping);
  // Whoever brought a code along goes back to where they found it.
  useDismiss(result !== undefined && wantsCamera, scanOn);

  async function handle(text: string): Promise<void> {
    if (isHandling.current || text.trim() === '') return;
    isHandling.current = true;
    stopTyping();
    const link = parseQrLink(text);
    if (!link) return setResult(classifyExternalContent(text));

    const next = await followLink(link, { isOpen, setIsWaiting });
    if (!isOpen()) return;
    if (next === 'scan on') scanOn();
    else if (next === 'leave') navigation.goBack();
    else
      navigation.navigate('ChatRoom', { sessionId: next.groupId, name: next.name, isGroup: true });
  }

  async function scanFromAlbum(): Promise<void> {
    if (isWaiting) return;
    stopTyping();
    setResult(undefined);
    isHandling.current = true;
    const text = await readCodeFromAlbum();
    isHandling.current = false;
    if (text && isOpen()) await handle(text);
    else setWantsCamera(true);
  }

  const handleInitial = useEffectEvent((text: string) => void handle(text));
  useEffect(() => {
    if (initialContent) handleInitial(initialContent);
  }, [initialContent]);

  // Back from a page or a chat, the scanner begins anew.
  const onBlur = useEffectEvent(scanOn);
  useFocusEffect(useCallback(() => () => onBlur(), []));

  return (
    <CodeScanner
      onCode={handle}
      isOff={!wantsCamera}
      left={
        result ? (
          <IconButton
            icon="arrow-left"
            color={immersiveColors.text}
            accessibilityLabel="返回"
            onPress={navigation.goBack}
          />
        ) : (
          <IconButton
            icon="pencil-outline"
            color={immersiveColors.text}
            accessibilityLabel="手动输入二维码内容"
            onPress={() => setIsTyping(!isTyping)}
          />
        )
      }
      right={
        <IconButton
          icon="image-outline"
          color={immersiveColors.text}
          accessibilityLabel="从相册选择图片扫码"
          onPress={scanFromAlbum}
        />
      }
    >
      {isTyping && <CodeField onSubmit={handle} />}
      <View style={styles.middle}>
        {isWaiting && (
          <ActivityIndicator size="large" color={immersiveColors.text} aria-label="正在处理" />
        )}
      </View>
      {result ? (
        <ScanResultCard result={result} onScanAgain={scanOn} />
      ) : (
        <SafeAreaView edges={['bottom']}>
          <Button
            title="取消"
            type="ghost"
            size="large"
            containerStyle={styles.cancel}
            textStyle={styles.cancelText}
            onPress={navigation.goBack}
          />
        </SafeAreaView>
      )}
    </CodeScanner>
  );
}

const styles = StyleSheet.create({
  // The frame's link lies below it.
  middle: { flex: 1, justifyContent: 'flex-end', pointerEvents: 'none' },
  cancel: {
    alignSelf: 'center',
    minWidth: 120,
    margin: spacing.space8,
    backgroundColor: immersiveColors.surface,
  },
  cancelText: { color: immersiveColors.text },
});
