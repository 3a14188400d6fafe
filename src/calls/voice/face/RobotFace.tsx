/** Two eyes, and for some moods a sign beside them. Only the mood that is shown has timers. */
import { View } from 'react-native';
import { Accessories } from './Accessories';
import { IdleEyes, TalkingEyes } from './LivingEyes';
import { HEIGHT, WIDTH } from './layer';
import { MicroAnimatedEyes } from './MicroAnimatedEyes';

export type RobotExpression =
  | 'idle'
  | 'talking'
  | 'thinking'
  | 'bored'
  | 'happy'
  | 'angry'
  | 'sleepy'
  | 'sleeping'
  | 'excited'
  | 'blinking';

interface Props {
  expression?: RobotExpression;
  /** The width in points. */
  size?: number;
}

export function RobotFace({ expression = 'idle', size = 300 }: Props) {
  const unit = size / WIDTH;
  return (
    // Each mood begins at rest.
    <View key={expression} aria-hidden style={{ width: size, height: HEIGHT * unit }}>
      {expression === 'idle' && <IdleEyes unit={unit} />}
      {expression === 'talking' && <TalkingEyes unit={unit} />}
      {expression !== 'idle' && expression !== 'talking' && (
        <MicroAnimatedEyes mood={expression} unit={unit} />
      )}
      <Accessories mood={expression} unit={unit} />
    </View>
  );
}
