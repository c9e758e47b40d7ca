/**
 * The browser's own slider, which a mouse, a finger, the keyboard and a screen reader all know how to move, in the look
 * of the app.
 */
import { type CSSProperties, useInsertionEffect, useRef } from 'react';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { touchSize } from './hitArea';
import { nearestStep, type SliderRange } from './sliderSteps';

export type SliderProps = SliderRange & {
  value: number;
  /** Called with each new position while the thumb moves. */
  onChange: (value: number) => void;
  /** Names the slider for screen readers. */
  label?: string;
  /** What they say in place of the number. */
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
  const share = max > min ? (nearestStep(value, { ...range, step: 0 }) - min) / (max - min) : 0;
  const look = {
    '--filled': accent.base,
    '--empty': surfaceRipple,
    '--ring': overlay.focusRing,
    // Up to the middle of the thumb, which never leaves the track.
    '--share': `calc(${share} * (100% - ${THUMB_SIZE}px) + ${THUMB_SIZE / 2}px)`,
  };
  const style: CSSProperties = { opacity: disabled ? 0.5 : 1, ...look };
  return (
    // It keeps a long press from what lies around it.
    <View onStartShouldSetResponder={yes}>
      <input
        type="range"
        className={SLIDER}
        min={min}
        max={max}
        step={step > 0 ? step : 'any'}
        value={value}
        onChange={({ target }) => {
          const next = nearestStep(target.valueAsNumber, range);
          if (next !== value) onChange(next);
        }}
        // A finger that comes to scroll the page moves the thumb before the browser knows better.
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

/** Chromium and WebKit name the parts of a slider differently from Firefox, and drop a rule that holds both names. */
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
