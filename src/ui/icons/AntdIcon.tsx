import type { ColorValue } from 'react-native';
import { Path, Svg } from '../../platform/screen/svg';
import { ANTD_ICON_PATHS } from './antdIcons';

export type AntdIconName = keyof typeof ANTD_ICON_PATHS;

interface AntdIconProps {
  name: AntdIconName;
  size?: number;
  color?: ColorValue;
}

export function AntdIcon({ name, size = 24, color = '#FFFFFF' }: AntdIconProps) {
  return (
    <Svg
      width={size}
      height={size}
      viewBox="64 64 896 896"
      role="img"
      accessibilityLabel={`${name} 图标`}
      testID={`antd-icon-${name}`}
    >
      <Path d={ANTD_ICON_PATHS[name]} fill={color} />
    </Svg>
  );
}
