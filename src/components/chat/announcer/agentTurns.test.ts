import { expect, test } from 'vitest';
import { createStorage } from '@/sync/store/storage';
import { sessionRow, textRecord, textRecords } from '@/sync/store/testRecords.fixture';
import type { IncomingSession } from '@/sync/store/types';
import { followTurns } from './agentTurns';

/** Conversation "a" has two answers, and is idle. */
function follow({ isInFront = true } = {}) {
  const store = createStorage();
  const heard: string[] = [];
  const turns = followTurns(() => isInFront);
  store.subscribe((state, before) => {
    for (const news of turns(state, before)) {
      heard.push(news.kind === 'answered' ? `answered ${news.answer?.text}` : news.kind);
    }
  });
  let updatedAt = 1;
  const change = (row: Partial<IncomingSession>) => {
    updatedAt += 1;
    store.getState().applySessions([sessionRow({ thinkingAt: updatedAt, updatedAt, ...row })]);
  };
  const load = (first: number, last: number) =>
    store.getState().applySessionMessagesLocal('a', textRecords(first, last), false, {
      source: 'network',
      isFirstPage: true,
    });
  change({});
  store.setState({ isDataReady: true });
  load(1, 2);
  const write = (number: number) => store.getState().upsertSessionMessages('a', [textRecord(number)]);
  return { heard, change, write, load };
}

test('a turn is announced when it begins, and its answer once, whichever comes first: the text or the end', () => {
  const { heard, change, write, load } = follow();
  expect(heard).toEqual([]);
  change({ thinking: true });
  write(3);
  expect(heard).toEqual(['answering']);
  // The agent waits for the user, and then goes on.
  const request = { tool: 'Bash', arguments: { command: 'ls' } };
  change({ thinking: false, agentState: { requests: { r: request } }, agentStateVersion: 1 });
  change({ thinking: true, agentState: {}, agentStateVersion: 2 });
  write(4);
  change({ thinking: false });
  expect(heard).toEqual(['answering', 'answered Text 4']);

  change({ thinking: true });
  change({ thinking: false });
  write(5);
  load(1, 5);
  expect(heard.slice(2)).toEqual(['answering', 'answered Text 5']);
});

test('of a conversation that is not in front, only an unread answer is announced', () => {
  const { heard, change, write } = follow({ isInFront: false });
  change({ thinking: true });
  write(3);
  change({ thinking: false, unread: true });
  change({ unread: true });
  expect(heard).toEqual(['answered undefined']);
});
