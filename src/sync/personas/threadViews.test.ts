import { expect, test } from 'vitest';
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

test('the header counts all that waits once a thread asks, and until then the threads that run', () => {
  const threads = [{ ...thread('a'), status: 'running' as const }, thread('b')];
  const status = (...sessionIds: (string | null)[]) =>
    wobbaHeaderThreadStatus(
      threads,
      sessionIds.map((sessionId) => ({ sessionId })),
      ['main', 'main-old'],
    );
  expect(status('main', 'a', null)).toEqual({ kind: 'waiting', count: 3 });
  expect(status('main', 'main-old', null)).toEqual({ kind: 'running', count: 1 });
  expect(wobbaHeaderThreadStatus([thread('b')], [], ['main'])).toBeNull();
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
