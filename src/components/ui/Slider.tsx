/** The browser's own slider in the look of the app. Mouse, touch, keyboard and screen readers all work with it. */
import { type CSSProperties, useInsertionEffect, useRef } from 'react';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { touchSize } from './hitArea';
import { nearestStep, type SliderRange, thumbPosition, trackEnds } from './sliderSteps';

export type SliderProps = SliderRange & {
  value: number;
  /** Called with each new position while the thumb moves. */
  onChange: (value: number) => void;
  /** Names the slider for screen readers. */
  label?: string;
  /** Read by screen readers in place of the number. */
  valueText?: string;
  disabled?: boolean;
  testID?: string;
};

const SLIDER = 'norvo-slider';
const THUMB_SIZE = 20;
const TRACK_HEIGHT = 4;

export function Slider({ value, onChange, label, valueText, disabled, testID, ...range }: SliderProps) {
  const { accent, overlay, surfaceRipple } = useUnistyles().theme.colors;
  useInsertionEffect(installRules, []);
  const touchedAt = useRef(value);
  const { min, max, step } = range;
  const { start, end } = trackEnds(range);
  const thumbAt = thumbPosition(value, range);
  const share = max > min ? (thumbAt - start) / (end - start) : 0;
  const look = {
    '--filled': accent.base,
    '--empty': surfaceRipple,
    '--ring': overlay.focusRing,
    // The filled part ends at the middle of the thumb, which never leaves the track.
    '--share': `calc(${share} * (100% - ${THUMB_SIZE}px) + ${THUMB_SIZE / 2}px)`,
  };
  const style: CSSProperties = { opacity: disabled ? 0.5 : 1, ...look };
  return (
    // As the responder, this view keeps a long press from the views around the slider.
    <View onStartShouldSetResponder={yes}>
      <input
        type="range"
        className={SLIDER}
        min={start}
        max={end}
        step={step > 0 ? step : 'any'}
        value={thumbAt}
        onChange={({ target }) => {
          const next = nearestStep(target.valueAsNumber, range);
          if (next !== value) onChange(next);
        }}
        // A touch that turns out to scroll the page has moved the thumb by then, so the value from before is
        // restored.
        onPointerDown={() => {
          touchedAt.current = value;
        }}
        onPointerCancel={() => {
          if (touchedAt.current !== value) onChange(touchedAt.current);
        }}
        disabled={disabled}
        aria-label={label}
        aria-valuetext={valueText}
        data-testid={testID}
        style={style}
      />
    </View>
  );
}

const yes = () => true;

/** Chromium and WebKit use other names for the parts of a slider than Firefox, and ignore a rule with both. */
const PARTS = [
  ['::-webkit-slider-runnable-track', '::-webkit-slider-thumb'],
  ['::-moz-range-track', '::-moz-range-thumb'],
];

const RULES = `
.${SLIDER} {
  appearance: none; -webkit-appearance: none; display: block; box-sizing: border-box;
  width: 100%; height: ${touchSize(ui.control.compact)}px; margin: 0; outline: none; background: transparent;
  cursor: pointer; touch-action: pan-y;
}
.${SLIDER}:disabled { cursor: default; }
${PARTS.map(
  ([track, thumb]) => `
.${SLIDER}${track} {
  height: ${TRACK_HEIGHT}px; border-radius: ${TRACK_HEIGHT / 2}px;
  background: linear-gradient(to right, var(--filled) var(--share), var(--empty) var(--share));
}
.${SLIDER}${thumb} {
  appearance: none; -webkit-appearance: none; box-sizing: border-box; border: none; border-radius: 50%;
  width: ${THUMB_SIZE}px; height: ${THUMB_SIZE}px; background: var(--filled);
}
.${SLIDER}:focus-visible${thumb} { outline: 2px solid var(--ring); outline-offset: 2px; }`,
).join('')}
.${SLIDER}::-webkit-slider-thumb { margin-top: ${(TRACK_HEIGHT - THUMB_SIZE) / 2}px; }`;

function installRules(): void {
  if (document.getElementById(SLIDER)) return;
  document.head.append(Object.assign(document.createElement('style'), { id: SLIDER, textContent: RULES }));
}
