import { expect, test } from 'vitest';
import { resetStores, storeSessions } from './personas.fixture';
import { groupUnreadKey, markReadRequest, sectionUnreadKey, selectGroupUnread } from './unreadMarks';

test('a group is unread when one of its conversations is', () => {
  const sessions = storeSessions({ id: 'a' }, { id: 'b', unread: true });
  const key = sectionUnreadKey([{ threads: [{ id: 'a' }, { id: 'gone' }] }], [{ id: 'b' }]);
  expect(key).toBe(groupUnreadKey(['a', 'gone', 'b']));
  expect(['', 'a', key].map((group) => selectGroupUnread({ sessions }, group))).toEqual([false, false, true]);
  resetStores();
});

test('an unread conversation is marked read up to its last reply, if it names one', () => {
  const requests = [null, { unread: false, lastReplyTurnId: 't' }, { unread: true, lastReplyTurnId: null }];
  expect(requests.map(markReadRequest)).toEqual([undefined, undefined, null]);
  expect(markReadRequest({ unread: true, lastReplyTurnId: 't' })).toBe('t');
});
