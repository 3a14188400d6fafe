import { Fragment } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import type { Level } from './tree';

interface Props {
  path: readonly Level[];
  onSelect(id: string): void;
}

export function DepartmentBreadcrumb({ path, onSelect }: Props) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.path}>
      {path.map(({ id, name }, index) => (
        <Fragment key={id}>
          {index > 0 && (
            <AppText variant="subhead" tone="tertiary" aria-hidden>
              {'>'}
            </AppText>
          )}
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`跳转到${name}`}
            onPress={() => onSelect(id)}
            style={styles.level}
          >
            <AppText
              variant="subhead"
              tone="secondary"
              numberOfLines={1}
              style={index === path.length - 1 && styles.current}
            >
              {name}
            </AppText>
          </Pressable>
        </Fragment>
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    path: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      paddingHorizontal: spacing.space2,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.border.default,
    },
    level: {
      justifyContent: 'center',
      maxWidth: '100%',
      minHeight: 44,
      paddingHorizontal: spacing.space2,
    },
    current: { fontWeight: '600', color: colors.action.accent },
  });
