/** Shows the strength of a signal, as bars or as the waves of a Wi-Fi network. */
import Svg, { Path } from 'react-native-svg';
import { useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

export type SignalStrength = 'weak' | 'medium' | 'strong';

const STEPS: readonly SignalStrength[] = ['weak', 'medium', 'strong'];

/** Paths in a view box of 24 by 24, from the weakest part to the strongest. */
const SHAPES = {
  bars: { width: 4, parts: ['M5 18v-2', 'M12 18v-7', 'M19 18V6'] },
  waves: {
    width: 2.4,
    parts: ['M12 18.5h.01', 'M8.2 14.6a5.4 5.4 0 0 1 7.6 0', 'M4.4 10.8a10.8 10.8 0 0 1 15.2 0'],
  },
};
const FAINT = 0.25;

export function SignalIcon({ shape, strength }: { shape: keyof typeof SHAPES; strength: SignalStrength }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { width, parts } = SHAPES[shape];
  const reached = STEPS.indexOf(strength);
  return (
    <Svg width={ui.space[6]} height={ui.space[6]} viewBox="0 0 24 24" aria-hidden>
      {parts.map((path, step) => (
        <Path
          key={path}
          d={path}
          fill="none"
          stroke={textSecondary}
          strokeOpacity={step <= reached ? 1 : FAINT}
          strokeWidth={width}
          strokeLinecap="round"
        />
      ))}
    </Svg>
  );
}
