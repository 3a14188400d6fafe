import { type ReactNode, useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { nativeDriver } from '../../platform/screen/nativeDriver';
import { subheading } from '../accessibility';
import { IconButton } from '../controls/IconButton';
import { AppText } from '../text/AppText';
import { slideTime } from '../theme/slideTime';
import { type AppTheme, motion, useThemedStyles } from '../theme/theme';
import { Backdrop, Overlay } from './Overlay';

interface BottomSheetProps {
  visible: boolean;
  title?: string;
  /** Whose it is, before the title. A long name gives way to that. */
  subject?: string;
  /** Off where the content brings a header of its own. The title still names the sheet. */
  showHeader?: boolean;
  /** As high as a sheet may be, so that it stands still while its content comes and changes. */
  isTall?: boolean;
  /**
   * The backdrop, the close button, the back key or Escape was pressed. The sheet stays until
   * `visible` is off.
   */
  onClose(): void;
  /** Not scrolled by the sheet. */
  children?: ReactNode;
}

export function BottomSheet({
  visible,
  title: what = '',
  subject,
  showHeader = true,
  isTall = false,
  onClose,
  children,
}: BottomSheetProps) {
  const styles = useThemedStyles(createStyles);
  const ending = subject ? ` · ${what}` : what;
  const title = (subject ?? '') + ending;
  return (
    <Overlay visible={visible} title={title} onClose={onClose} style={styles.layer}>
      <Animated.View
        accessibilityViewIsModal
        style={[styles.sheet, isTall && styles.grown, useSlide(visible)]}
      >
        <View style={styles.handle} />
        {showHeader && (
          <View style={styles.header}>
            <View accessible {...subheading} style={styles.title}>
              {subject && (
                <AppText variant="headline" numberOfLines={1} style={styles.subject}>
                  {subject}
                </AppText>
              )}
              <AppText
                variant="headline"
                // Without a subject it may itself be somebody's name, or a file's.
                numberOfLines={subject ? undefined : 2}
                style={subject ? styles.ending : styles.subject}
              >
                {ending}
              </AppText>
            </View>
            <IconButton
              icon="close"
              accessibilityLabel={title ? `关闭${title}` : '关闭弹层'}
              onPress={onClose}
            />
          </View>
        )}
        <SafeAreaView edges={['bottom']} style={[styles.content, isTall && styles.grown]}>
          {children}
        </SafeAreaView>
      </Animated.View>
      <Backdrop onPress={onClose} />
    </Overlay>
  );
}

/** Moves the sheet up from the bottom edge and back, while the dimmed layer fades. */
function useSlide(visible: boolean) {
  const [offset] = useState(() => new Animated.Value(HIDDEN));
  useEffect(() => {
    Animated.timing(offset, {
      toValue: visible ? 0 : HIDDEN,
      duration: slideTime(motion.normal),
      easing: visible ? motion.enter : motion.exit,
      useNativeDriver: nativeDriver,
    }).start();
  }, [offset, visible]);
  return { transform: [{ translateY: offset }] };
}

/** Far enough for the layer, which fades at the same time, to be gone before the sheet is. */
const HIDDEN = 320;

const createStyles = ({ colors, radii, shadows, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: { justifyContent: 'flex-end' },
    sheet: {
      zIndex: 1,
      maxHeight: '90%',
      borderTopLeftRadius: radii.xl,
      borderTopRightRadius: radii.xl,
      backgroundColor: colors.surface.primary,
      ...shadows.medium,
    },
    handle: {
      alignSelf: 'center',
      width: 32,
      height: 4,
      marginTop: spacing.space2,
      borderRadius: radii.full,
      backgroundColor: colors.border.strong,
    },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: 52,
      paddingLeft: spacing.space4,
      paddingRight: spacing.space2,
    },
    title: { flex: 1, flexDirection: 'row' },
    subject: { flexShrink: 1 },
    ending: { flexShrink: 0 },
    content: { flexShrink: 1, paddingBottom: spacing.space2 },
    grown: { flex: 1 },
  });
