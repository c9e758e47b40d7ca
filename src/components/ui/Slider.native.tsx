import PlatformSlider from '@react-native-community/slider';
import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import type { SliderProps } from './Slider';
import { nearestStep, thumbPosition, trackEnds } from './sliderSteps';

const HEIGHT = { height: ui.control.default };

/** The library lists all positions in each render. Above this number, the thumb moves freely until it is released. */
const LISTED_POSITIONS_MAX = 1000;

export function Slider({ value, onChange, label, valueText, disabled, testID, ...range }: SliderProps) {
  const { accent, surfaceRipple } = useUnistyles().theme.colors;
  // While the thumb moves, the library gets the value from the start of the drag: a newer one would pull the
  // thumb back.
  const [valueAtStart, setValueAtStart] = useState<number | null>(null);
  const { start, end } = trackEnds(range);
  return (
    <PlatformSlider
      minimumValue={start}
      maximumValue={end}
      step={(range.max - range.min) / range.step <= LISTED_POSITIONS_MAX ? range.step : 0}
      value={thumbPosition(valueAtStart ?? value, range)}
      onSlidingStart={() => setValueAtStart(value)}
      onSlidingComplete={() => setValueAtStart(null)}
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
