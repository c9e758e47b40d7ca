// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { DEMO_SESSION_ID } from './demoMessages';
import { useDemoSession } from './useDemoSession';

const shown = () => storage.getState().sessionMessages.get(DEMO_SESSION_ID);
const kinds = () => shown()?.messages.map(({ kind }) => kind);
const isThinking = () => storage.getState().sessions.get(DEMO_SESSION_ID)?.thinking;
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));

beforeEach(() => {
  vi.useFakeTimers();
  window.history.replaceState(null, '', '/demo');
  storage.setState(storage.getInitialState(), true);
  return () => vi.useRealTimers();
});

test('only the latest message gets a reply, and one with a tool call arrives later', () => {
  const demo = drawHook(useDemoSession);
  const say = (text: string) => act(() => demo.now().sendMessage(text));
  say('   ');
  expect(kinds()).toEqual([]);

  say(' hello ');
  expect([shown()?.messages, isThinking()]).toMatchObject([[{ kind: 'user-text', text: 'hello' }], true]);
  wait(1000);
  expect([kinds(), isThinking()]).toEqual([['user-text', 'agent-text'], false]);

  say('one');
  wait(500);
  say('two');
  wait(1499);
  expect([kinds()?.slice(2), isThinking()]).toEqual([['user-text', 'user-text'], true]);
  wait(1);
  expect(kinds()?.slice(4)).toEqual(['tool-call', 'agent-text']);
  expect(shown()?.chatItems.at(-1)).toBe(shown()?.messages.at(-1));
});

test('closing the demo removes its data and nothing else', () => {
  const demo = drawHook(useDemoSession);
  act(() => demo.now().sendMessage('hello'));
  storage.getState().applySessions([sessionRow({ id: 'made-meanwhile' })]);
  demo.unmount();
  wait(5000);
  const { sessions, sessionMessages } = storage.getState();
  expect([[...sessions.keys()], [...sessionMessages.keys()]]).toEqual([['made-meanwhile'], []]);
});

test('a second demo replaces the first one until it closes', () => {
  const first = drawHook(useDemoSession);
  act(() => first.now().sendMessage('one'));
  wait(1000);
  const second = drawHook(useDemoSession);
  expect(kinds()).toEqual([]);
  second.unmount();
  act(() => first.now().sendMessage('two'));
  expect(kinds()).toEqual(['user-text', 'agent-text', 'user-text']);
  first.unmount();
  expect(shown()).toBeUndefined();
});

test.each([
  ['chatlistE2ERows=1', 2],
  ['chatlistE2ERows=abc', 180],
  ['chatlistE2ETools=1', 198],
])('the address requests a long conversation: %s', (query, count) => {
  window.history.replaceState(null, '', `/demo?chatlistE2E=1&${query}`);
  drawHook(useDemoSession);
  const messages = shown()?.messages ?? [];
  expect(messages).toHaveLength(count);
  expect(messages.map(({ createdAt }) => createdAt)).toEqual(
    messages.map(({ createdAt }) => createdAt).sort((a, b) => a - b),
  );
  const paragraphs = messages.flatMap((message) =>
    'text' in message && !message.id.includes('thinking') ? message.text.split('\n\n').length : [],
  );
  expect(paragraphs.filter((number) => number > 7)).toEqual(count > 100 ? [160, 160] : []);
  // The tool run is inserted right before the row that has the same time as its first message.
  const runAt = messages.findIndex(({ id }) => id === 'chatlist-e2e-thinking-0');
  expect(messages[runAt + 1]?.id).toBe(runAt < 0 ? 'chatlist-e2e-user-0' : 'chatlist-e2e-user-90');
});
