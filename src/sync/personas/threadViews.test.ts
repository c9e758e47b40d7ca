import { expect, test } from 'vitest';
import { wobbaThreadOpenTarget } from './threadViews';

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
