import type { ReactNode } from 'react';
import { Image, Pressable, StyleSheet, View } from 'react-native';
import { openJumpTarget, parseJumpTarget } from '../../core/navigation/jumpTargets';
import type { NavigationItem } from '../../im/homeApi';
import { AppIcon, AppText, type AppTheme, useThemedStyles } from '../../ui';
import { openTile } from './openTile';
import type { Tile } from './tiles';

interface Props {
  tiles: readonly Tile[];
  /** The server's own, behind the tiles. */
  entries: readonly NavigationItem[];
}

export function AppGrid({ tiles, entries }: Props) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.grid}>
      {tiles.map(tile => (
        <Cell key={tile.title} title={tile.title} onPress={() => openTile(tile)}>
          <AppIcon icon={tile.icon} gradient={tile.gradient} />
        </Cell>
      ))}
      {entries.map(({ id, title, image, url }) => (
        <Cell key={id} title={title} onPress={() => openJumpTarget(parseJumpTarget(url), title)}>
          <Image source={{ uri: image }} style={styles.picture} />
        </Cell>
      ))}
    </View>
  );
}

function Cell(props: { title: string; onPress(): void; children: ReactNode }) {
  const { title, onPress, children } = props;
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      style={({ pressed }) => [styles.cell, pressed && styles.pressed]}
    >
      {children}
      <AppText variant="footnote" numberOfLines={2} style={styles.title}>
        {title}
      </AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    grid: { flexDirection: 'row', flexWrap: 'wrap' },
    cell: {
      width: '25%',
      minHeight: 100,
      alignItems: 'center',
      paddingVertical: 10,
      borderRadius: radii.lg,
    },
    pressed: { backgroundColor: colors.background.selected },
    picture: { width: 48, height: 48, borderRadius: 12 },
    title: { marginTop: 10, textAlign: 'center' },
  });
