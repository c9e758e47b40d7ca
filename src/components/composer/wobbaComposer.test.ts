import { expect, test } from 'vitest';
import { dictationSendBlocked, wobbaPlusItemIds, wobbaVoicePhase } from './wobbaComposer';

test('the plus menu keeps its order, and has a camera only on phones', () => {
  const all = { canImage: true, cameraAvailable: true, canFile: true, canCall: true };
  expect(wobbaPlusItemIds({ ...all, platform: 'mobile' })).toEqual(['image', 'camera', 'file', 'call']);
  expect(wobbaPlusItemIds({ ...all, platform: 'desktop', canImage: false })).toEqual(['file', 'call']);
});

test.each([
  [false, 'connected', 'speaking', 'idle', false],
  [true, 'disconnected', 'idle', 'idle', false],
  [true, 'connecting', 'idle', 'connecting', true],
  [true, 'connected', 'speaking', 'recording', true],
  [true, 'connecting', 'speaking', 'finishing', true],
  [true, 'error', 'idle', 'error', false],
] as const)(
  'dictation (mine: %s, %s, %s) is %s and blocks sending: %s',
  (mine, status, mode, phase, blocks) => {
    expect(wobbaVoicePhase({ mine, status, mode })).toBe(phase);
    expect(dictationSendBlocked({ mine, status })).toBe(blocks);
  },
);
