import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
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
  action?: ComponentProps<typeof TextButton>;
  children: ReactNode;
}

/** A sheet as high as can be: "取消", the title and the action above the content. */
export function DialogFrame({ visible, title, action, onClose, children }: Props) {
  const styles = useThemedStyles(createStyles);
  const { height } = useWindowDimensions();
  return (
    <BottomSheet visible={visible} title={title} showHeader={false} onClose={onClose}>
      <View style={{ height, flexShrink: 1 }}>
        <View style={styles.header}>
          <View style={styles.start}>
            <TextButton title="取消" onPress={onClose} />
          </View>
          <AppText variant="headline" numberOfLines={1} {...subheading}>
            {title}
          </AppText>
          <View style={styles.end}>{action && <TextButton {...action} />}</View>
        </View>
        {children}
      </View>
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

/** A line of explanation in a dialog. */
export function Hint({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <AppText variant="subhead" tone="tertiary" style={styles.hint}>
      {text}
    </AppText>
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
    hint: { paddingHorizontal: spacing.space4, paddingVertical: spacing.space3 },
  });
