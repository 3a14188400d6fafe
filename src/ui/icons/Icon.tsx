import type { ColorValue } from 'react-native';
import { Path, Svg } from '../../platform/screen/svg';
import { useAppTheme } from '../theme/theme';
import { glyphs, type IconName } from './knownGlyphs';

export type { IconName };

interface IconProps {
  name: IconName;
  size?: number;
  /** By default the theme's primary icon colour. */
  color?: ColorValue;
  testID?: string;
}

/** A picture beside a text or inside a button: what it means is said by the label there. */
export function Icon({ name, size = 24, color, testID }: IconProps) {
  const { colors } = useAppTheme();
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" aria-hidden testID={testID}>
      <Path d={glyphs[name]} fill={color ?? colors.icon.primary} />
    </Svg>
  );
}

/** For names that a server chose. */
export const isIconName = (name: string): name is IconName => Object.hasOwn(glyphs, name);
