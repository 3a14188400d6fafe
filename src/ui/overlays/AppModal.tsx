import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { subheading } from '../accessibility';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';
import { Overlay } from './Overlay';

interface AppModalProps {
  visible: boolean;
  title?: string;
  /** The back key or Escape was pressed. The dialog stays until `visible` is off. */
  onClose(): void;
  children?: ReactNode;
}

/** A dialog whose content offers the ways out: a tap beside it does nothing. */
export function AppModal({ visible, title, onClose, children }: AppModalProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Overlay visible={visible} title={title} onClose={onClose} style={styles.layer}>
      <View accessibilityViewIsModal style={styles.box}>
        {!!title && (
          <AppText variant="title2" {...subheading}>
            {title}
          </AppText>
        )}
        <View style={styles.content}>{children}</View>
      </View>
    </Overlay>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: { alignItems: 'center', justifyContent: 'center', padding: spacing.space4 },
    box: {
      width: '100%',
      maxWidth: 360,
      maxHeight: '100%',
      padding: spacing.space6,
      borderRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
    content: { flexShrink: 1, marginTop: spacing.space4 },
  });
