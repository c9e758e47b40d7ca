import { beforeEach, expect, test, vi } from 'vitest';
import * as speech from '@/realtime/RealtimeSession';
import { storage } from '@/sync/store/storage';
import { createQuickAskDictation, QUICK_ASK_DICTATION_KEY, type QuickAskPhase } from './quickAskDictation';

vi.mock('@/realtime/RealtimeSession', async (original) => {
  const functions = Object.entries(await original<typeof speech>());
  return Object.fromEntries(
    functions.map(([name, value]) => [name, typeof value === 'function' ? vi.fn(value) : value]),
  );
});

const STATES = {
  idle: { realtimeStatus: 'disconnected', realtimeMode: 'idle' },
  listening: { realtimeStatus: 'connected', realtimeMode: 'speaking' },
  transcribing: { realtimeStatus: 'connecting', realtimeMode: 'speaking' },
  failed: { realtimeStatus: 'error', realtimeMode: 'idle' },
} as const;

const enter = (phase: QuickAskPhase) =>
  storage.setState({ realtimeSessionId: QUICK_ASK_DICTATION_KEY, ...STATES[phase] });

beforeEach(() => {
  vi.clearAllMocks();
  enter('idle');
});

test('dictated words follow the typed text, also those that arrive only when the recording stops', async () => {
  const dictation = createQuickAskDictation();
  dictation.text.setState('Look:');
  let recognise: speech.TranscriptionCallback = () => {};
  vi.mocked(speech.startSpeechToText).mockImplementationOnce(async (_key, callback) => {
    recognise = callback;
    enter('listening');
  });
  vi.mocked(speech.stopSpeechToText).mockImplementationOnce(async () => recognise('what is this?', true));
  await dictation.start();
  await dictation.start();
  recognise('what', false);
  expect(dictation.text.getState()).toBe('Look: what');
  dictation.text.setState('Look here: what');
  await dictation.stop();
  expect(dictation.text.getState()).toBe('Look here: what is this?');
  expect(speech.startSpeechToText).toHaveBeenCalledTimes(1);
});

const OPERATIONS = {
  start: speech.startSpeechToText,
  stop: speech.stopSpeechToText,
  cancel: speech.cancelStoppingSpeechToText,
  retry: speech.retrySpeechToText,
};

test.each<[QuickAskPhase, stoppingForMs: number, hasRecording: boolean, (keyof typeof OPERATIONS)[]]>([
  ['idle', 0, false, ['start']],
  ['listening', 0, false, ['stop']],
  ['transcribing', 2000, false, []],
  ['transcribing', 3000, false, ['cancel']],
  ['failed', 0, true, ['retry']],
  ['failed', 0, false, ['start']],
])(
  'the microphone, %s for %i ms, with a kept recording: %s, does %j',
  async (phase, ms, kept, operations) => {
    enter(phase);
    vi.mocked(speech.getStoppingStartedAt).mockReturnValue(Date.now() - ms);
    vi.mocked(speech.hasPendingDictationRetry).mockReturnValue(kept);
    await createQuickAskDictation().pressMicrophone();
    const called = Object.entries(OPERATIONS).flatMap(([name, operation]) =>
      vi.isMockFunction(operation) && operation.mock.calls.length > 0 ? name : [],
    );
    expect(called).toEqual(operations);
  },
);
