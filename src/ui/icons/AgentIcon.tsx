import type { ColorValue } from 'react-native';
import { Path, Svg } from '../../platform/screen/svg';

/** A rounded hexagon out of which "AI" and a sparkle above the "I" are cut. */
const AGENT_ICON_PATH = [
  'M456 79a112 112 0 0 1 112 0l296 171a112 112 0 0 1 56 97v330a112 112 0 0 1 -56 97l-296 171a112 112 0 0 1 -112 0l-296 -171a112 112 0 0 1 -56 -97v-330a112 112 0 0 1 56 -97z',
  'M398 356h84l128 340h-86l-24 -70h-122l-24 70h-84zM440 454l-38 108h76z',
  'M652 470h80v226h-80z',
  'M692 268q14 64 78 78q-64 14 -78 78q-14 -64 -78 -78q64 -14 78 -78z',
].join('');

export function AgentIcon({ size = 24, color = '#FFFFFF' }: { size?: number; color?: ColorValue }) {
  return (
    <Svg
      width={size}
      height={size}
      viewBox="0 0 1024 1024"
      role="img"
      accessibilityLabel="AI智能体图标"
      testID="agent-icon"
    >
      <Path d={AGENT_ICON_PATH} fill={color} fillRule="evenodd" />
    </Svg>
  );
}
