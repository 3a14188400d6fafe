/** The tile of an application: a glyph on a rounded square with a diagonal gradient. */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import { Defs, LinearGradient, Rect, Stop, Svg } from '../../platform/screen/svg';
import { AgentIcon } from './AgentIcon';
import { AntdIcon, type AntdIconName } from './AntdIcon';
import { Icon, type IconName } from './Icon';

/** Google's names of the icons in use, and the same drawings' names in the set that is bundled. */
const materialIcons = { 'auto-awesome': 'creation' } as const satisfies Record<string, IconName>;

export type AppIconGlyph =
  | AntdIconName
  | { family: 'agent'; name: string }
  | { family: 'material'; name: keyof typeof materialIcons };

interface AppIconProps {
  icon: AppIconGlyph;
  gradient: readonly [start: string, end: string];
  size?: number;
  radius?: number;
  /** The glyph's size as a fraction of the tile's. */
  iconScale?: number;
}

export function AppIcon({
  icon,
  gradient: [start, end],
  size = 48,
  radius = Math.round(size * 0.24),
  iconScale = 0.55,
}: AppIconProps) {
  // Ids of SVG elements are shared by the whole page.
  const gradientId = `appicon-${useId().replace(/[^a-z\d]/gi, '')}`;
  const name = typeof icon === 'string' ? icon : icon.name;
  return (
    // Not `accessible`: Android would stop at it as well as at the button that it stands in.
    <View
      style={[styles.tile, { width: size, height: size }]}
      role="img"
      accessibilityLabel={`${name} 应用图标`}
      testID={`app-icon-${name}`}
    >
      <Svg width={size} height={size} style={StyleSheet.absoluteFill}>
        <Defs>
          <LinearGradient id={gradientId} x1="0%" y1="0%" x2="100%" y2="100%">
            <Stop offset={0} stopColor={start} />
            <Stop offset={1} stopColor={end} />
          </LinearGradient>
        </Defs>
        <Rect width={size} height={size} rx={radius} fill={`url(#${gradientId})`} />
      </Svg>
      {/* A browser would draw the tile over a glyph that stands in no view of its own. */}
      <View>
        <Glyph icon={icon} size={Math.round(size * iconScale)} />
      </View>
    </View>
  );
}

function Glyph({ icon, size }: { icon: AppIconGlyph; size: number }) {
  if (typeof icon === 'string') return <AntdIcon name={icon} size={size} />;
  if (icon.family === 'agent') return <AgentIcon size={size} />;
  return (
    <Icon
      name={materialIcons[icon.name]}
      size={size}
      color="#FFFFFF"
      testID={`material-icon-${icon.name}`}
    />
  );
}

const styles = StyleSheet.create({
  tile: { alignItems: 'center', justifyContent: 'center' },
});
