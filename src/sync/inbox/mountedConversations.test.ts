import { expect, test } from 'vitest';
import {
  aggregateHealth,
  distinctPlatforms,
  mountedConversations,
  mountedConversationTitle,
  mountedSourceList,
} from './mountedConversations';

const mount = (source: string, sessionId: string, displayName?: string) => ({
  source,
  sessionId,
  displayName,
});

test('sources gather under their conversation, which goes by the first of them', () => {
  const rows = [mount('a', 'x', '  '), mount('b', 'y'), mount('c', 'x', ' Chat ')];
  const rooms = mountedConversations(rows);
  expect(rooms).toEqual([
    { sessionId: 'x', sources: [rows[0], rows[2]] },
    { sessionId: 'y', sources: [rows[1]] },
  ]);
  const titles = rooms.map(({ sources }) => mountedConversationTitle(' ', sources));
  expect([...titles, mountedSourceList(rows)]).toEqual(['a', 'b', '• a\n• b\n• Chat']);
});

test.each([
  ['ok', []],
  ['idle', ['paused', undefined]],
  ['ok', ['receiving', 'paused']],
  ['warning', ['receiving', 'reconnecting']],
  ['error', ['reconnecting', 'unavailable', 'receiving']],
])('a conversation is %s with the sources %j', (health, states) => {
  expect(aggregateHealth(states)).toBe(health);
});

test('a summary names the first three platforms, each once', () => {
  const platforms = ['Mail', ' Mail ', undefined, 'Chat', 'Doorbell', 'Board'];
  const rows = platforms.map((_, index) => mount(String(index), 'x'));
  expect(distinctPlatforms(rows, (source) => platforms[Number(source)])).toEqual([
    'Mail',
    'Chat',
    'Doorbell',
  ]);
});
