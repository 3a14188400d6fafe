import { useMemo } from 'react';
import { View } from 'react-native';
import { encode } from 'uqr';
import { Path, Rect, Svg } from '../platform/screen/svg';
import { palette } from './theme/theme';

interface QrCodeProps {
  value: string;
  size?: number;
  accessibilityLabel?: string;
}

/** Dark on white in both themes: not every scanner reads an inverted code. */
export function QrCode({ value, size = 220, accessibilityLabel = '二维码' }: QrCodeProps) {
  const { cells, path } = useMemo(() => qrPath(value), [value]);
  return (
    <View accessible role="img" accessibilityLabel={accessibilityLabel}>
      <Svg width={size} height={size} viewBox={`0 0 ${cells} ${cells}`}>
        <Rect width={cells} height={cells} fill={palette.white} />
        <Path d={path} fill={palette.ink[950]} />
      </Svg>
    </View>
  );
}

/** The dark cells as one outline, in a square of `cells` that includes the quiet border. */
function qrPath(value: string) {
  const { data, size } = encode(value, { ecc: 'M', border: 2 });
  const dark = data.flatMap((row, y) => row.map((is, x) => (is ? `M${x} ${y}h1v1h-1z` : '')));
  return { cells: size, path: dark.join('') };
}
