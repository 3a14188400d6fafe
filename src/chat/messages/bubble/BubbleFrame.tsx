/** The coloured frame of a message and what stands in it. */
import { type ComponentRef, useEffect, useMemo, useRef, useState } from 'react';
import { Animated, Pressable, StyleSheet, View } from 'react-native';
import { openCardUrl } from '../../../core/navigation/navigation';
import { nativeDriver } from '../../../platform/screen/nativeDriver';
import { type AppTheme, useThemedStyles } from '../../../ui';
import { openMenuByMouseAndKeyboard } from '../../../ui/keysAndMouse';
import type { DisplayMessage } from '../../displayMessage';
import { useRoom } from '../../roomContext';
import { previewAddressOf } from '../linkPreview/linkPreview';
import type { Frame } from '../menu/popoverPlacement';
import { viewOf } from '../views';
import { BubbleBoundary } from './BubbleBoundary';
import { Quote } from './Quote';

export interface BubbleFrameProps {
  message: DisplayMessage;
  isHighlighted: boolean;
  /** A tap selects the message, whatever is under it. */
  isMultiSelectMode?: boolean;
  onToggleSelect?(messageId: string): void;
  /** A long press, a right click or the keyboard asks for what can be done with the message. */
  onBubbleLongPress?(message: DisplayMessage, frame: Frame): void;
}

export function BubbleFrame({
  message,
  isHighlighted,
  isMultiSelectMode = false,
  onToggleSelect,
  onBubbleLongPress,
}: BubbleFrameProps) {
  const styles = useThemedStyles(createStyles);
  const room = useRoom();
  const { Content, frame: framing, isCentred, hasNoMenu, onPress, onOpen } = viewOf(message);
  const { isMe, extra } = message;
  const frame = useRef<ComponentRef<typeof View>>(null);
  const openMenu = () =>
    frame.current?.measureInWindow((x, y, width, height) =>
      onBubbleLongPress?.(message, { x, y, width, height }),
    );
  const press = isMultiSelectMode
    ? () => onToggleSelect?.(message.id)
    : room && onPress
      ? () => onPress(message, room)
      : onOpen && (() => onOpen(message));
  const hasMenu = !isMultiSelectMode && !hasNoMenu;
  const isStill = hasNoMenu && !press;
  const { type, content } = message;
  const link = useMemo(
    () => (type === 'text' || type === 'markdown' ? previewAddressOf(content) : null),
    [type, content],
  );
  return (
    <Pressable
      ref={frame}
      onPress={press ?? room?.closePanel}
      {...(hasMenu && {
        onLongPress: openMenu,
        ...openMenuByMouseAndKeyboard(openMenu, press ? ' ' : 'Enter'),
      })}
      {...(hasMenu && link && openLinkByReader(link))}
      role={hasNoMenu && onPress && room ? 'button' : undefined}
      {...(isStill && { accessible: false, tabIndex: -1 })}
      style={({ pressed }) => [
        styles.frame,
        framing === 'bubble' && [styles.bubble, isMe ? styles.mine : styles.theirs],
        isCentred && styles.wide,
        !press && styles.still,
        pressed && !isStill && styles.pressed,
      ]}
    >
      <BubbleBoundary message={message}>
        {extra?.quote && <Quote quote={extra.quote} isMine={isMe} />}
        <View style={isMultiSelectMode && styles.untouchable}>
          <Content
            message={message}
            openMenu={openMenu}
            links={isMultiSelectMode ? undefined : { onLink: openCardUrl, onLongPress: openMenu }}
          />
        </View>
      </BubbleBoundary>
      {isHighlighted && <Flash />}
    </Pressable>
  );
}

/** An iPhone reads the bubble as one thing, and reaches no link in it. */
const openLinkByReader = (address: string) => ({
  accessibilityActions: [{ name: 'link', label: '打开链接' }],
  onAccessibilityAction: () => openCardUrl(address),
});

const FLASH_DURATION = 2000;

function Flash() {
  const [opacity] = useState(() => new Animated.Value(0.25));
  useEffect(() => {
    const fading = Animated.timing(opacity, {
      toValue: 0,
      duration: FLASH_DURATION,
      useNativeDriver: nativeDriver,
    });
    fading.start();
    return () => fading.stop();
  }, [opacity]);
  return <Animated.View style={[StyleSheet.absoluteFill, flashColor, { opacity }]} />;
}

const flashColor = {
  borderRadius: 16,
  backgroundColor: 'rgb(87, 107, 149)',
  pointerEvents: 'none',
} as const;

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    frame: { maxWidth: '100%', userSelect: 'none' },
    bubble: {
      justifyContent: 'center',
      minHeight: 44,
      paddingHorizontal: 12,
      paddingVertical: 10,
      borderRadius: radii.xl,
    },
    mine: { borderTopRightRadius: radii.sm, backgroundColor: colors.chat.sentBubble },
    theirs: {
      borderWidth: 1,
      borderColor: colors.border.default,
      borderTopLeftRadius: radii.sm,
      backgroundColor: colors.chat.receivedBubble,
    },
    wide: { width: '100%' },
    untouchable: { pointerEvents: 'none' },
    still: { cursor: 'auto' },
    pressed: { opacity: 0.8 },
  });
