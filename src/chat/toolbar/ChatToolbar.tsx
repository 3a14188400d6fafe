import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import type { Room } from '../roomContext';
import { TOOLS } from './tools';

/** The grid of tools under the input. */
export function ChatToolbar({ room, onChosen }: { room: Room; onChosen(): void }) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <ScrollView contentContainerStyle={styles.grid}>
      {TOOLS.filter(tool => tool.isOffered?.(room) ?? true).map(({ label, Icon, run }) => (
        <Pressable
          key={label}
          accessibilityRole="button"
          accessibilityLabel={label}
          onPress={() => {
            onChosen();
            run(room);
          }}
          style={({ pressed }) => [styles.tool, pressed && styles.pressed]}
        >
          <View style={styles.tile}>
            <Icon size={22} color={colors.icon.primary} />
          </View>
          <AppText variant="caption" tone="secondary">
            {label}
          </AppText>
        </Pressable>
      ))}
    </ScrollView>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    grid: { flexDirection: 'row', flexWrap: 'wrap', padding: spacing.space3 },
    tool: {
      width: '25%',
      alignItems: 'center',
      gap: spacing.space2,
      paddingVertical: spacing.space3,
      borderRadius: radii.lg,
    },
    pressed: { backgroundColor: colors.background.selected },
    tile: {
      width: 50,
      height: 50,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
  });
