import { beforeEach, expect, test, vi } from 'vitest';
import { createComposerHolder } from '@/components/drafts/composerHolder';
import * as dictation from '@/realtime/RealtimeSession';
import { rewriteDictation } from '@/sync/api/apiVoice';
import { storage } from '@/sync/store/storage';
import { pressMic } from './composerDictation';
import { micPressAction } from './dictationMic';

vi.mock('@/realtime/RealtimeSession', { spy: true });
vi.mock('@/sync/api/apiVoice', () => ({ rewriteDictation: vi.fn(async () => ({ text: 'Hello to you.' })) }));

beforeEach(() => {
  vi.mocked(rewriteDictation).mockClear();
});

test.each([
  ['disconnected', 'idle', null, {}, 'start'],
  ['connecting', 'idle', 'a', { canCancelStop: true }, null],
  ['connecting', 'speaking', 'a', {}, null],
  ['connecting', 'speaking', 'a', { canCancelStop: true }, 'cancelStop'],
  ['connecting', 'speaking', 'b', { canCancelStop: true }, 'refuse'],
  ['connected', 'speaking', 'a', {}, 'stop'],
  ['connected', 'speaking', 'b', {}, 'refuse'],
  ['error', 'idle', 'a', { hasPendingRetry: true }, 'retry'],
  ['error', 'idle', 'a', {}, 'start'],
  ['error', 'idle', 'b', {}, 'start'],
] as const)(
  'while %s and %s for %s, with %o, the microphone does: %s',
  (status, mode, boundTo, more, action) => {
    const state = { status, mode, boundTo, hasPendingRetry: false, canCancelStop: false, ...more };
    expect(micPressAction('a', state)).toBe(action);
  },
);

test.each([true, false])(
  'a take lands in the draft, reworded if the user wishes (%s)',
  async (isReworded) => {
    const start = vi.mocked(dictation.startSpeechToText);
    storage.getState().applyLocalSettings({ dictationRewrite: isReworded });
    const composer = createComposerHolder('a');
    composer.type('Oh, . Bye');

    await pressMic(composer, 4);
    const report = start.mock.lastCall?.[1];
    report?.('um hello', false);
    expect(composer.content().text).toBe('Oh, um hello. Bye');
    report?.('um hello to you', true);
    await vi.waitFor(() =>
      expect(composer.content().text).toBe(
        isReworded ? 'Oh, Hello to you.. Bye' : 'Oh, um hello to you. Bye',
      ),
    );
    expect(rewriteDictation).toHaveBeenCalledTimes(isReworded ? 1 : 0);
  },
);
