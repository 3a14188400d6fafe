/** What the assistant's panels, toasts and dialog have in common. */
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { type AppTheme, palette } from '../../ui/theme/theme';

export const floatingCard = ({ colors, edge, radii, shadows }: AppTheme): ViewStyle => ({
  borderRadius: radii.lg,
  borderWidth: StyleSheet.hairlineWidth,
  borderColor: colors.border.default,
  ...edge,
  backgroundColor: colors.surface.primary,
  ...shadows.medium,
});

interface TileProps {
  icon: IconName;
  color: string;
  size: number;
  isRound?: boolean;
}

export function Tile({ icon, color, size, isRound }: TileProps) {
  const borderRadius = size / (isRound ? 2 : 4);
  return (
    <View
      style={[styles.tile, { width: size, height: size, borderRadius, backgroundColor: color }]}
    >
      <Icon name={icon} size={Math.round(size * 0.58)} color={palette.white} />
    </View>
  );
}

const styles = StyleSheet.create({ tile: { alignItems: 'center', justifyContent: 'center' } });
