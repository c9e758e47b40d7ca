import { expect, test } from 'vitest';
import { markReadRequest } from './unreadMarks';

test('an unread conversation is marked read up to its last reply, if it names one', () => {
  const requests = [null, { unread: false, lastReplyTurnId: 't' }, { unread: true, lastReplyTurnId: null }];
  expect(requests.map(markReadRequest)).toEqual([undefined, undefined, null]);
  expect(markReadRequest({ unread: true, lastReplyTurnId: 't' })).toBe('t');
});
