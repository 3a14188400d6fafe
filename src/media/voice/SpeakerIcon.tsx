import { useEffect, useState } from 'react';
import { G, Path, Svg } from '../../platform/screen/svg';
import { useAppTheme } from '../../ui';

const WAVES = ['M1.5 8h.01', 'M4 4.5a5 5 0 0 1 0 7', 'M7 1.5a9.2 9.2 0 0 1 0 13'];

/** Three sound waves, which spread one after the other while it plays. */
export function SpeakerIcon({
  isPlaying,
  isMirrored,
}: {
  isPlaying: boolean;
  isMirrored: boolean;
}) {
  const { colors } = useAppTheme();
  const [beat, setBeat] = useState(0);
  useEffect(() => {
    if (!isPlaying) return;
    setBeat(0);
    const timer = setInterval(() => setBeat(count => count + 1), 300);
    return () => clearInterval(timer);
  }, [isPlaying]);
  const shown = isPlaying ? WAVES.slice(0, 1 + (beat % WAVES.length)) : WAVES;
  return (
    <Svg width={11} height={16} viewBox="0 0 11 16" aria-hidden>
      <G transform={isMirrored ? 'matrix(-1 0 0 1 11 0)' : undefined}>
        <Path
          d={shown.join('')}
          fill="none"
          stroke={colors.icon.primary}
          strokeWidth={1.8}
          strokeLinecap="round"
        />
      </G>
    </Svg>
  );
}
