import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, IconButton, useThemedStyles } from '../ui';
import { subheading } from '../ui/accessibility';
import { Backdrop, Overlay } from '../ui/overlays/Overlay';

interface Props {
  title: string;
  onClose(): void;
  /** It scrolls. */
  children: ReactNode;
  footer?: ReactNode;
  /** A further dialog: an iPhone shows it only from inside the first. */
  above?: ReactNode;
}

/** For reading only, so a tap beside it closes it. */
export function DetailDialog({ title, onClose, children, footer, above }: Props) {
  const styles = useThemedStyles(createStyles);
  return (
    <Overlay visible title={title} onClose={onClose} style={styles.layer}>
      <View accessibilityViewIsModal style={styles.box}>
        <View style={styles.header}>
          <AppText variant="headline" numberOfLines={2} {...subheading} style={styles.title}>
            {title}
          </AppText>
          <IconButton icon="close" accessibilityLabel="关闭" onPress={onClose} />
        </View>
        <ScrollView contentContainerStyle={styles.content}>{children}</ScrollView>
        {footer && <View style={styles.content}>{footer}</View>}
      </View>
      <Backdrop onPress={onClose} />
      {above}
    </Overlay>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: { alignItems: 'center', justifyContent: 'center', padding: spacing.space4 },
    box: {
      zIndex: 1,
      width: '100%',
      maxWidth: 360,
      maxHeight: '80%',
      borderRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      padding: spacing.space2,
      paddingLeft: spacing.space4,
    },
    title: { flex: 1 },
    content: { gap: spacing.space2, padding: spacing.space4, paddingTop: 0 },
  });
