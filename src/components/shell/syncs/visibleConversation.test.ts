/*
 * Checks which session id a path resolves to, while the thread `task` of `xena` is open in each
 * case.
 */
import { expect, test } from 'vitest';
import { ROOT, XENA } from '@/sync/personas/personas.fixture';
import { visibleConversationSession } from './visibleConversation';

const OPEN = { wobbaId: 'xena', threadId: 'task' };

// `/wobba/xena/ideas` matches neither path pattern, hence null, and the malformed escape in `100%`
// must come through unchanged.
test.each([
  ['/', true, 'root-main'],
  ['/', false, null],
  ['/wobba/xena/', true, 'task'],
  ['/wobba/gone', true, null],
  ['/wobba/xena/ideas', true, null],
  ['/wobba/gone/thread/100%', true, '100%'],
  ['/session/a%20b/files', false, 'a b'],
])('at %s, with personas: %s', (path, showsPersonas, sessionId) => {
  expect(visibleConversationSession(path, [ROOT, XENA], OPEN, showsPersonas, 'root')).toBe(sessionId);
});
