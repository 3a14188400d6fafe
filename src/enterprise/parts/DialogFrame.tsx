import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  AppText,
  type AppTheme,
  BottomSheet,
  SearchInput,
  TextButton,
  useThemedStyles,
} from '../../ui';
import { subheading } from '../../ui/accessibility';

export interface DialogProps {
  visible: boolean;
  onClose(): void;
}

interface Props extends DialogProps {
  title: string;
  /** What a screen reader calls "取消". */
  cancelLabel?: string;
  action?: ComponentProps<typeof TextButton>;
  children: ReactNode;
}

/** A sheet as high as can be: "取消", the title and the action above the content. */
export function DialogFrame({ visible, title, cancelLabel, action, onClose, children }: Props) {
  const styles = useThemedStyles(createStyles);
  return (
    <BottomSheet visible={visible} isTall title={title} showHeader={false} onClose={onClose}>
      <View style={styles.header}>
        <View style={styles.start}>
          <TextButton title="取消" accessibilityLabel={cancelLabel} onPress={onClose} />
        </View>
        <AppText variant="headline" numberOfLines={1} {...subheading}>
          {title}
        </AppText>
        <View style={styles.end}>{action && <TextButton {...action} />}</View>
      </View>
      {children}
    </BottomSheet>
  );
}

/** The kit's `SearchBar` would bring the header's ground into the sheet. */
export function DialogSearch(props: ComponentProps<typeof SearchInput>) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.search}>
      <SearchInput {...props} />
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: 56,
      paddingHorizontal: spacing.space2,
    },
    start: { flex: 1, alignItems: 'flex-start' },
    end: { flex: 1, alignItems: 'flex-end' },
    search: { paddingHorizontal: spacing.space4, paddingBottom: spacing.space2 },
  });
