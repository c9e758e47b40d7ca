/*
 * Checks when the browser's recorder reports a context that never runs, using stubbed audio
 * classes and fake timers. Each case starts two recorders and stops the first, so the count also
 * shows that stopping cancels the timer.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { startSampleRecorder } from './audioCapture';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Serves as both source and worklet node; `connect` returns the object itself to allow chained
 * calls.
 */
class Sound {
  port = {};
  connect(): Sound {
    return this;
  }
}

test.each([
  ['suspended', 1],
  ['running', 0],
])('while the audio context is %s, the loss of the microphone is reported %d times', async (state, times) => {
  vi.useFakeTimers();
  class Context {
    state = state;
    sampleRate = 16_000;
    audioWorklet = { addModule: async () => {} };
    createMediaStreamSource = () => new Sound();
    resume = async () => {};
    close = async () => {};
  }
  vi.stubGlobal('AudioContext', Context);
  vi.stubGlobal('AudioWorkletNode', Sound);
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => ({ getTracks: () => [] }) } });
  const onLost = vi.fn();
  const start = () =>
    startSampleRecorder({ sampleRate: 16_000, blockSamples: 2048, onSamples: () => {}, onLost });

  const stopped = await start();
  await stopped.stop();
  await start();
  // Well past the recorder's limit of 2000 ms.
  vi.advanceTimersByTime(5000);
  expect(onLost).toHaveBeenCalledTimes(times);
});
