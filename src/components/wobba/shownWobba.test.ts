import { expect, test, vi } from 'vitest';
import { ROOT, THREADS, XENA } from '@/sync/personas/personas.fixture';
import { activeWobbaId } from './shownWobba';

vi.mock('expo-router', () => ({}));

test.each([
  ['/', undefined, 'root'],
  ['/', 'xena-task', 'xena'],
  ['/', 'unknown', 'root'],
  ['/wobba/xena', undefined, 'xena'],
  ['/session/xena-old', undefined, 'xena'],
  ['/ideas', undefined, 'last'],
])('at %s with the conversation %s the threads of %s show', (path, session, expected) => {
  const known = {
    wobbas: [ROOT, XENA],
    threadsByWobba: THREADS,
    currentWobbaId: 'last',
    rootWobbaId: 'root',
  };
  expect(activeWobbaId(path, session, known)).toBe(expected);
});
