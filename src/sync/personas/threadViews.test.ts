import { expect, test } from 'vitest';
import type { DecisionCard } from '@/attention/decisionCard';
import { thread } from './personas.fixture';
import { matchesWobbaSearchQuery, wobbaHeaderThreadStatus, wobbaThreadOpenTarget } from './threadViews';

const PUSH = { kind: 'push', href: '/wobba/w/thread/t' };

test.each([
  [false, '', true, { kind: 'in-place' }],
  [false, '/', false, PUSH],
  [false, '/wobba/w', true, PUSH],
  [true, '/wobba/w/', false, { kind: 'in-place' }],
  [true, '/wobba/w/ideas', false, { kind: 'shell' }],
])(
  'wide: %s, at "%s", the home shows its main conversation: %s',
  (wide, pathname, phoneHomeShowsMain, target) => {
    expect(
      wobbaThreadOpenTarget({ wide, pathname, phoneHomeShowsMain, wobbaId: 'w', threadId: 't' }),
    ).toEqual(target);
  },
);

test('the header counts the cards that wait, also under an alias, before the threads that run', () => {
  const threads = [{ ...thread('a', 'a-old'), status: 'running' as const }, thread('b')];
  const card = (sessionId: string, kind: DecisionCard['kind'] = 'question') => ({ kind, sessionId });
  expect(wobbaHeaderThreadStatus(threads, [card('a'), card('a-old'), card('b', 'suggestion')])).toEqual({
    kind: 'waiting',
    count: 2,
    threadIds: ['a'],
  });
  expect(wobbaHeaderThreadStatus(threads, [card('elsewhere')])).toMatchObject({ kind: 'running', count: 1 });
  expect(wobbaHeaderThreadStatus([thread('b')], [])).toBeNull();
});

test.each([
  [' XEN ', true],
  ['~/work', true],
  ['beans', true],
  ['roses', false],
])('a search for "%s" finds the persona: %s', (query, found) => {
  const wobba = { name: 'Xena', isDefault: false, workdir: '/home/ann/work/shop' };
  expect(matchesWobbaSearchQuery(wobba, query, '/home/ann', ['/srv/Beans'])).toBe(found);
});
