/** The eyes of a mood: one shape, and one small motion of both together. */
import { Circle, Path } from '../../../platform/screen/svg';
import { immersiveColors } from '../../../ui/theme/theme';
import { EYES, Layer, through, useCycle } from './layer';

const { xs, y, radius } = EYES;
const color = immersiveColors.text;
const LINE = { fill: 'none', stroke: color, strokeLinecap: 'round' } as const;

/** Milliseconds for one excursion, and its stops. */
const MOTIONS: Record<string, { duration: number; x?: number[]; y?: number[]; scale?: number[] }> =
  {
    happy: { duration: 500, y: [0, -4, 0] },
    excited: { duration: 350, scale: [1, 1.25, 1] },
    angry: { duration: 100, x: [0, -2, 2, -2, 0] },
    bored: { duration: 2200, x: [-5, 5, -5] },
    sleepy: { duration: 1800, y: [0, 4, 0] },
    thinking: { duration: 2500, x: [-4, 4, -4] },
  };

export function MicroAnimatedEyes({ mood, unit }: { mood: string; unit: number }) {
  const motion = MOTIONS[mood];
  const cycle = useCycle(motion?.duration, 'back');
  const transform = [
    { translateX: through(cycle, motion?.x ?? [0, 0], unit) },
    { translateY: through(cycle, motion?.y ?? [0, 0], unit) },
    { scale: through(cycle, motion?.scale ?? [1, 1]) },
  ];
  return (
    <Layer motion={{ transform }}>
      {xs.map(x => (
        <Eye key={x} mood={mood} x={x} />
      ))}
      {mood === 'angry' && <Path d="M43 56L87 64M113 64L157 56" {...LINE} strokeWidth={6} />}
    </Layer>
  );
}

function Eye({ mood, x }: { mood: string; x: number }) {
  const left = x - radius;
  switch (mood) {
    case 'happy':
      return <Path d={`M${left} ${y + 8}q18 -26 36 0`} {...LINE} strokeWidth={8} />;
    case 'bored':
      return (
        <Path
          d={`M${left} ${y + 6}a18 5 0 0 0 36 0a18 5 0 0 0 -36 0`}
          fill={color}
          opacity={0.85}
        />
      );
    case 'sleepy':
    case 'sleeping': {
      const opacity = mood === 'sleeping' ? 0.85 : 1;
      return (
        <Path d={`M${left} ${y + 6}q18 10 36 0`} {...LINE} strokeWidth={6} opacity={opacity} />
      );
    }
    case 'excited':
      return <Path d={star(x)} fill={color} />;
    default:
      return <Circle cx={x} cy={y} r={radius} fill={color} />;
  }
}

function star(x: number): string {
  const corners = Array.from({ length: 10 }, (_, index) => {
    const [reach, angle] = [index % 2 === 0 ? 22 : 9, (index * Math.PI) / 5];
    return `${x + reach * Math.sin(angle)} ${y - reach * Math.cos(angle)}`;
  });
  return `M${corners.join('L')}Z`;
}
