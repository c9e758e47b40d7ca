/*
 * Runs the turn follower against a real store and checks which news comes out, and in which order.
 * The helper subscribes the follower to the store, turns its news into short strings and returns
 * functions that change the conversation. Each test compares the list of strings after a series of
 * such changes, so a repeated or missing announcement shows up.
 */
import { expect, test } from 'vitest';
import { createStorage } from '@/sync/store/storage';
import { sessionRow, textRecord, textRecords } from '@/sync/store/testRecords.fixture';
import type { IncomingSession } from '@/sync/store/types';
import { followTurns, type TurnNews } from './agentTurns';

/** Conversation "a" has two answers, and is idle. */
function follow({ isInFront = true } = {}) {
  const store = createStorage();
  const heard: string[] = [];
  // The closure reads the variable at each call, so open can bring the conversation to the front
  // in the middle of a test.
  const turns = followTurns(() => isInFront);
  const hear = (allNews: TurnNews[]) => {
    for (const news of allNews) {
      heard.push(news.kind === 'answered' ? `answered ${news.answer?.text}` : news.kind);
    }
  };
  store.subscribe((state, before) => hear(turns.follow(state, before)));
  let updatedAt = 1;
  const change = (row: Partial<IncomingSession>) => {
    // Each row is newer than the last one.
    updatedAt += 1;
    store.getState().applySessions([sessionRow({ thinkingAt: updatedAt, updatedAt, ...row })]);
  };
  const load = (first: number, last: number) =>
    store.getState().applySessionMessagesLocal('a', textRecords(first, last), false, {
      source: 'network',
      isFirstPage: true,
    });
  // The row comes before the data is ready, so the follower doesn't take it for a change. The
  // tests then start with nothing heard.
  change({});
  store.setState({ isDataReady: true });
  load(1, 2);
  const write = (number: number) => store.getState().upsertSessionMessages('a', [textRecord(number)]);
  const open = () => {
    isInFront = true;
    hear(turns.join('a', store.getState()));
  };
  return { heard, change, write, load, open };
}

test('a turn is announced when it begins, and its answer once, whichever comes first: the text or the end', () => {
  const { heard, change, write, load } = follow();
  expect(heard).toEqual([]);
  change({ thinking: true });
  write(3);
  expect(heard).toEqual(['answering']);
  // The agent waits for the user, and then goes on.
  const request = { tool: 'Bash', arguments: { command: 'ls' } };
  // An open request keeps the turn going although thinking is false, so neither this step nor the
  // next one is heard.
  change({ thinking: false, agentState: { requests: { r: request } }, agentStateVersion: 1 });
  change({ thinking: true, agentState: {}, agentStateVersion: 2 });
  write(4);
  change({ thinking: false });
  expect(heard).toEqual(['answering', 'answered Text 4']);

  change({ thinking: true });
  change({ thinking: false });
  // The turn ended while "Text 4" was still the newest answer, the same as at its start, so the
  // news waited for this text. Loading it again adds nothing, because the turn is forgotten once
  // its answer is told.
  write(5);
  load(1, 5);
  expect(heard.slice(2)).toEqual(['answering', 'answered Text 5']);
});

test('of a conversation that is not in front, only an unread answer is announced', () => {
  const { heard, change, write } = follow({ isInFront: false });
  change({ thinking: true });
  write(3);
  change({ thinking: false, unread: true });
  // Unread was true already, and only the step from false to true counts. The news has no message,
  // hence "undefined" below.
  change({ unread: true });
  expect(heard).toEqual(['answered undefined']);
});

test('who opens a conversation during a turn hears of it once, and its answer', () => {
  const { heard, change, write, open } = follow({ isInFront: false });
  change({ thinking: true });
  open();
  // The second call finds the turn followed already and returns nothing.
  open();
  write(3);
  change({ thinking: false });
  expect(heard).toEqual(['answering', 'answered Text 3']);
});

test('an agent that waits for the user is not said to answer', () => {
  const { heard, change, open } = follow({ isInFront: false });
  const agentState = { requests: { r: { tool: 'Bash', arguments: { command: 'ls' } } } };
  change({ thinking: true, agentState, agentStateVersion: 1 });
  // The turn is followed from here on, but join holds back its news while a request is open.
  open();
  expect(heard).toEqual([]);
});
