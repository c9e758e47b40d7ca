import { expect, test } from 'vitest';
import {
  compactionPercentText,
  compactionTriggerTokens,
  parseCompactionPercent,
} from './compactionThreshold';

test.each([
  ['', undefined],
  ['  % ', undefined],
  ['40', 0.4],
  [' 40 % ', 0.4],
  ['1', 0.01],
  ['60', 0.6],
  ['12.345', 0.1235],
  ['33.333', 0.3333],
  ['1.005', 0.0101],
])('"%s" is a percentage', (text, fraction) => {
  expect(parseCompactionPercent(text)).toEqual({ ok: true, fraction });
});

test.each(['40%%', '0.5', '0', '60.01', '61', '.5', '5.', '-5', '+5', '1e1', '4,5', '0x10', 'forty'])(
  '"%s" is none',
  (text) => expect(parseCompactionPercent(text)).toEqual({ ok: false }),
);

test('a stored fraction is shown as it would be typed', () => {
  expect([0, null, undefined, -1, Number.NaN].map(compactionPercentText)).toEqual(['', '', '', '', '']);
  expect([0.35, 0.1235, 0.3333, 0.9].map(compactionPercentText)).toEqual(['35', '12.35', '33.33', '90']);
});

test.each([
  [200_000, undefined, 80_000],
  [200_000, 0.35, 70_000],
  [100_000, 0.57, 57_000],
  [128_000, 0.9, 76_800],
  [128_000, 1.5, 51_200],
  [0, 0.4, null],
  [undefined, 0.4, null],
])('a window of %s at %s is summarised at %s tokens', (windowTokens, fraction, tokens) => {
  expect(compactionTriggerTokens(windowTokens, fraction)).toBe(tokens);
});
