// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { type CompactAnswer, sessionCompact } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';
import { drawHook } from '@/utils/drawHook.fixture';
import { refusalError, UnansweredChange } from '@/utils/rpcError';
import { useManualCompact } from './useManualCompact';

vi.mock('@/sync/ops/sessionLifecycle', () => ({ sessionCompact: vi.fn() }));

const compactions = manualCalls<[string], CompactAnswer>();
const draw = (sessionId = 'a') => drawHook(() => useManualCompact(sessionId));

beforeEach(() => {
  compactions.calls.length = 0;
  vi.mocked(sessionCompact).mockImplementation(compactions.call);
});

test.each<[string, CompactAnswer | Error, string | null]>([
  [
    'done',
    { compacted: true, before: 90, after: 12 },
    t('i18nOther.compactResult', { before: 90, after: 12 }),
  ],
  ['done, as the transcript shows', { compacted: true }, null],
  ['refused', { compacted: false, reason: 'The agent is working' }, 'The agent is working'],
  ['nothing to do', { compacted: false, reason: '' }, t('i18nOther.compactNone')],
  ['failed', refusalError('broken'), t('i18nOther.compactFailed', { error: 'broken' })],
  [
    'unknown',
    new UnansweredChange('timeout'),
    `${t('i18nFinal.compactContext')}: ${t('i18nSettings.outcomeUnknownHint')}`,
  ],
])('%s', async (_outcome, answer, expected) => {
  const hook = draw();
  act(() => hook.now().compact?.());
  expect(hook.now().message).toBe(t('i18nOther.compactProgress'));
  await (answer instanceof Error ? compactions.fail(0, answer) : compactions.answer(0, answer));
  expect(hook.now().message).toBe(expected);
});

test('who comes back to the conversation reads that it is still at work, and starts no second run', async () => {
  const first = draw();
  act(() => first.now().compact?.());
  first.unmount();
  const second = draw();
  act(() => second.now().compact?.());
  expect(second.now().message).toBe(t('i18nOther.compactProgress'));
  expect(draw('b').now().message).toBeNull();
  expect(compactions.calls).toHaveLength(1);
  await compactions.answer(0, { compacted: true });
});
