import PlatformSlider from '@react-native-community/slider';
import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import type { SliderProps } from './Slider';
import { nearestStep } from './sliderSteps';

const HEIGHT = { height: ui.control.default };

/** The library makes a list of all positions in each render. With more of them the thumb glides until it is let go. */
const LISTED_POSITIONS_MAX = 1000;

export function Slider({ value, onChange, label, valueText, disabled, testID, ...range }: SliderProps) {
  const { accent, surfaceRipple } = useUnistyles().theme.colors;
  // A value that is set while the thumb moves would pull it back to where it was a moment ago.
  const [heldFrom, setHeldFrom] = useState<number | null>(null);
  return (
    <PlatformSlider
      minimumValue={range.min}
      maximumValue={range.max}
      step={(range.max - range.min) / range.step <= LISTED_POSITIONS_MAX ? range.step : 0}
      value={heldFrom ?? value}
      onSlidingStart={() => setHeldFrom(value)}
      onSlidingComplete={() => setHeldFrom(null)}
      onValueChange={(moved) => {
        const next = nearestStep(moved, range);
        if (next !== value) onChange(next);
      }}
      tapToSeek
      disabled={disabled}
      minimumTrackTintColor={accent.base}
      maximumTrackTintColor={surfaceRipple}
      thumbTintColor={accent.base}
      accessibilityLabel={label}
      accessibilityValue={valueText ? { text: valueText } : undefined}
      testID={testID}
      style={HEIGHT}
    />
  );
}
