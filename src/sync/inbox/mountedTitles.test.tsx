// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { resetStores, storeSessions, XENA } from '../personas/personas.fixture';
import { useWobbaStore } from '../personas/wobbaStore';
import { UNTITLED_CHAT_SENTINEL } from '../session/untitledChat';
import { useMountedConversationTitles } from './mountedTitles';

const named = (id: string, name: string, more: object = {}) => ({
  id,
  metadata: { path: '/home', host: 'garden', name, ...more },
});

beforeEach(resetStores);

test('a persona names its conversation; others go by a title that a person gave them', () => {
  storeSessions(
    named('xena-old', 'Earlier'),
    named('plain', ' Seeds '),
    named('untitled', UNTITLED_CHAT_SENTINEL),
    named('made-for-mail', 'Letters', { dutySource: 'mail' }),
    named('task', 'task-7', { dutySource: 'mail', flavor: 'task' }),
  );
  useWobbaStore.getState().setWobbas([XENA]);
  const ids = ['xena-old', 'plain', 'untitled', 'made-for-mail', 'task', 'unknown'];
  expect([...drawHook(() => useMountedConversationTitles(ids)).now()]).toEqual([
    ['xena-old', 'Xena'],
    ['plain', 'Seeds'],
    ['made-for-mail', 'Letters'],
  ]);
});

test('a list renders again only when a title has changed', () => {
  storeSessions(named('a', 'Seeds'), named('other', 'Other'));
  const { results, now } = drawHook(() => useMountedConversationTitles(['a']));
  act(() => {
    for (let count = 0; count < 100; count++) storeSessions(named('other', `Other ${count}`));
  });
  expect(results).toHaveLength(1);
  act(() => void storeSessions(named('a', 'Plants')));
  expect(now().get('a')).toBe('Plants');
});
