import { Circle, Path } from '../../../platform/screen/svg';
import { glyphs } from '../../../ui/icons/knownGlyphs';
import { immersiveColors } from '../../../ui/theme/theme';
import { Layer, through, useCycle } from './layer';

const color = immersiveColors.text;
const CYCLE = 2000;

export function Accessories({ mood, unit }: { mood: string; unit: number }) {
  if (mood === 'thinking') return <Dots />;
  if (mood === 'sleeping') return <Snores unit={unit} />;
  if (mood !== 'sleepy') return null;
  return (
    <Layer>
      <Path
        d={glyphs['hand-back-right-outline']}
        fill={color}
        transform="translate(100 118) rotate(45) scale(2) translate(-12 -12)"
      />
    </Layer>
  );
}

/** They light up one after another. */
function Dots() {
  const cycle = useCycle(CYCLE, 'anew');
  return [0, 1, 2].map(dot => {
    const stops = [0, 1, 2, 3].map(third => (third > dot ? 1 : 0.3));
    return (
      <Layer key={dot} motion={{ opacity: through(cycle, stops) }}>
        <Circle cx={160 + 12 * dot} cy={40} r={3} fill={color} />
      </Layer>
    );
  });
}

const SNORES = [
  { d: 'M148 58V44H164V58', opacity: 0.7, strokeWidth: 2.5 },
  { d: 'M160 50V38H174V50', opacity: 0.5, strokeWidth: 2 },
  { d: 'M170 44V34H182V44', opacity: 0.35, strokeWidth: 1.5 },
];

function Snores({ unit }: { unit: number }) {
  const translateY = through(useCycle(CYCLE, 'anew'), [0, -8, 0], unit);
  return (
    <Layer motion={{ transform: [{ translateY }] }}>
      {SNORES.map(snore => (
        <Path
          key={snore.d}
          {...snore}
          fill="none"
          stroke={color}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      ))}
    </Layer>
  );
}
