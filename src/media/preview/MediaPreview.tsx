/** Pictures and videos over the whole screen. */
import { useState } from 'react';
import {
  Animated,
  Pressable,
  StatusBar,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { device } from '../../platform/system/device';
import { AppText, useAction } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { Overlay } from '../../ui/overlays/Overlay';
import { immersiveColors, radii, spacing } from '../../ui/theme/theme';
import { MEDIA_HEIGHT, shouldCloseOnBackdropPress } from './gesture';
import { PreviewActionSheet } from './PreviewActionSheet';
import { PicturePage, VideoPage } from './pages';
import { saveToLibrary } from './previewActions';
import type { MediaPreviewItem, PreviewSourceMessage } from './previewItem';
import { useStrip } from './useStrip';

const NOTHING: MediaPreviewItem = { type: 'image', uri: '' };

export interface MediaPreviewProps {
  visible: boolean;
  items: readonly MediaPreviewItem[];
  initialIndex?: number;
  onClose(): void;
  sourceMessage?: PreviewSourceMessage;
  /** Shows the page's message in its chat. Called once, right after `onClose`. */
  onLocateMessage?(index: number): void;
}

export function MediaPreview({ visible, ...props }: MediaPreviewProps) {
  // Every opening begins anew, also while the last one is still fading.
  const [opening, setOpening] = useState({ visible, number: 0 });
  if (opening.visible !== visible)
    setOpening({ visible, number: opening.number + Number(visible) });
  return (
    <Overlay visible={visible} title="预览" onClose={props.onClose} style={styles.ground}>
      <Pages key={`${opening.number} ${props.initialIndex}`} isOpen={visible} {...props} />
    </Overlay>
  );
}

function Pages(props: Omit<MediaPreviewProps, 'visible'> & { isOpen: boolean }) {
  const { initialIndex = 0, isOpen, onClose, onLocateMessage } = props;
  const items = props.items.length > 0 ? props.items : [NOTHING];
  const { width, height } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const { index, offset, swipe, endSwipe, turn } = useStrip(initialIndex, items.length, width);
  const [showsActions, setShowsActions] = useState(false);
  const current = { sourceMessage: props.sourceMessage, ...(items[index] ?? NOTHING) };
  const openActions = () => setShowsActions(true);
  const saving = useAction(saveToLibrary, { failure: '保存失败', itemOf: ({ uri }) => uri });
  const size = { width, height: height * MEDIA_HEIGHT };
  const turnBy = (key: string) => {
    if (key === 'ArrowLeft') turn(-1);
    if (key === 'ArrowRight') turn(1);
  };

  return (
    <>
      {isOpen && <StatusBar barStyle="light-content" />}
      <View
        style={StyleSheet.absoluteFill}
        tabIndex={-1}
        onKeyDown={({ nativeEvent }) => turnBy(nativeEvent.key)}
      >
        <Pressable
          accessible={false}
          tabIndex={-1}
          style={StyleSheet.absoluteFill}
          onPress={({ nativeEvent: { pageY } }) => {
            if (shouldCloseOnBackdropPress(device.os, current.type, pageY, height)) onClose();
          }}
        />
        <Animated.View
          style={[
            styles.strip,
            { width: width * items.length, transform: [{ translateX: offset }] },
          ]}
        >
          {items.map((item, at) => {
            // A swipe shows no more than the neighbours.
            if (Math.abs(at - index) > 1) return null;
            const Page = item.type === 'video' ? VideoPage : PicturePage;
            return (
              // biome-ignore lint/suspicious/noArrayIndexKey: a picture may stand in the list twice
              <View key={`${at} ${item.uri}`} style={[styles.page, { left: at * width, width }]}>
                <Page
                  item={item}
                  size={size}
                  isCurrent={isOpen && at === index}
                  requests={{ swipe, endSwipe, openActions, close: onClose }}
                />
              </View>
            );
          })}
        </Animated.View>

        <View style={[styles.top, { top: insets.top + spacing.space3 }]}>
          <RoundButton icon="close" label="关闭预览" onPress={onClose} />
        </View>
        <View style={[styles.bottom, { bottom: insets.bottom + spacing.space3 }]}>
          {items.length > 1 && (
            <View
              accessible
              // How a phone's screen reader turns the pages. An iPhone's texts have no actions.
              accessibilityActions={[
                { name: 'next', label: '下一张' },
                { name: 'previous', label: '上一张' },
              ]}
              onAccessibilityAction={({ nativeEvent }) =>
                turn(nativeEvent.actionName === 'next' ? 1 : -1)
              }
              style={styles.counter}
            >
              <AppText variant="subhead" aria-live="polite" style={styles.count}>
                {`${index + 1} / ${items.length}`}
              </AppText>
            </View>
          )}
          <RoundButton icon="share-outline" label="转发" onPress={openActions} />
          <RoundButton icon="download" label="下载" onPress={() => saving.run(current)} />
        </View>
      </View>

      <PreviewActionSheet
        visible={showsActions && isOpen}
        item={current}
        onClose={() => setShowsActions(false)}
        closePreview={onClose}
        onLocate={onLocateMessage && (() => onLocateMessage(index))}
      />
    </>
  );
}

function RoundButton(props: { icon: IconName; label: string; onPress(): void }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={props.label}
      onPress={props.onPress}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Icon name={props.icon} size={22} color={immersiveColors.text} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  ground: { overflow: 'hidden', backgroundColor: immersiveColors.background },
  strip: { position: 'absolute', top: 0, bottom: 0, left: 0, pointerEvents: 'box-none' },
  page: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    justifyContent: 'center',
    overflow: 'hidden',
    pointerEvents: 'box-none',
  },
  top: { position: 'absolute', right: spacing.space4 },
  bottom: {
    position: 'absolute',
    right: spacing.space4,
    left: spacing.space4,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: spacing.space3,
    pointerEvents: 'box-none',
  },
  counter: { position: 'absolute', right: 0, left: 0, pointerEvents: 'none' },
  count: { textAlign: 'center', color: immersiveColors.text },
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.full,
    backgroundColor: immersiveColors.surface,
  },
  pressed: { backgroundColor: immersiveColors.surfacePressed },
});
