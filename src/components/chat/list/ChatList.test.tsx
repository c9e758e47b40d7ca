// @vitest-environment happy-dom
import { act, type ComponentProps } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { testCard } from '@/attention/cards.fixture';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { announceMachineReturns } from '@/sync/machines/machineReturns';
import { noteAccountChange } from '@/sync/server/captureAccount';
import { createEmptySessionMessages } from '@/sync/store/emptyRecords';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { layOutMessages } from '@/sync/store/transcriptWrite';
import type { SessionMessages } from '@/sync/store/types';
import { agentText, toolCall, userText } from '@/sync/transcript/items/displayMessages.fixture';
import { peekMessageJump } from '@/sync/transcript/jumps/messageJump';
import { requestReplyJump } from '@/sync/transcript/jumps/replyJump';
import type { LiveStreamEvent } from '@/sync/transcript/live/liveStream';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { requestsByHand } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { asJsonObject } from '@/utils/json';
import { conversationState } from '../conversationState';
import { getFoldChoice, rememberMeasuredHeight, userTextFoldKey } from '../fold/foldMemory';
import type { MessageViewProps } from '../message/turnActions';
import { ChatList } from './ChatList';

const { sync, drawn, machineGetSession, details } = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  Element.prototype.animate = vi.fn().mockReturnValue({ cancel() {} });
  return {
    sync: {
      loadPinnedHistorySegment: vi.fn(),
      refreshTranscript: vi.fn(),
      reloadSessionMessages: vi.fn(),
      loadMessagesAround: async (_sessionId: string, _messageId: string) => true,
    },
    machineGetSession: vi.fn(),
    details: [] as DisplayMessage[],
    drawn: [] as string[],
  };
});
vi.mock('@/sync/sync', () => ({
  sync,
  toolGroupDetails: { release() {}, load: () => new Promise(() => {}), loaded: () => details },
}));
vi.mock('@/sync/ops/sessionLists', () => ({ machineGetSession }));
vi.mock('@/sync/hostPlugins/machinePlugins', () => ({ machineListHostPluginsStrict: async () => [] }));
vi.mock('@/hooks/useScreenActive', () => ({ useScreenCovered: () => false }));
vi.mock('@/utils/afterFrame', () => ({ afterFrame: (run: () => void) => run() }));
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0 }) }));
vi.mock('@/components/decisions/LegacyInteractionEntry', () => ({
  ConversationInteractionLinks: () => null,
}));
vi.mock('@/components/fileCards/previewPush', () => {
  const push = () => {};
  return { usePreviewPush: () => push };
});
vi.mock('../images/ToolImageStripView', () => ({}));
vi.mock('./forkFromReply', () => ({ createReplyFork: () => () => {} }));
vi.mock('./resendMessage', () => ({ createResend: () => () => {} }));
vi.mock('../message/MessageView', () => ({
  MessageView: ({ message, turnForkAction, userTurnBranchAction }: MessageViewProps) => {
    if (message.kind === 'agent-text' && message.text === 'throws') throw new Error('too deep');
    drawn.push(message.id);
    const tool = message.kind === 'tool-call' ? message.tool : null;
    const shown = tool?.result ?? asJsonObject(tool?.input).command;
    return `[${message.id}${typeof shown === 'string' ? ` ${shown}` : ''}${turnForkAction ? ' fork' : ''}${userTurnBranchAction ? ' resend' : ''}]`;
  },
}));
vi.mock('@/components/markdown/MarkdownView', () => ({
  MarkdownView: ({ markdown }: { markdown: string }) => {
    if (markdown === 'throws') throw new Error('too deep');
    drawn.push(markdown);
    return markdown;
  },
}));

let root: ReturnType<typeof createRoot>;
const text = () => document.body.textContent;
const press = (words: string) =>
  act(async () =>
    [...document.querySelectorAll('button')].find((button) => button.textContent.includes(words))?.click(),
  );
const stream = (event: LiveStreamEvent) => act(() => storage.getState().applyLiveStream('a', event));
const draw = (props: Partial<ComponentProps<typeof ChatList>> = {}) =>
  act(async () => root.render(<ChatList session={sessionRow()} {...props} />));

function hold(id: string, messages: DisplayMessage[], metadata = {}, state: Partial<SessionMessages> = {}) {
  const empty = createEmptySessionMessages();
  const transcript = { ...empty, ...layOutMessages(empty, messages), isLoaded: true, ...state };
  act(() => {
    storage
      .getState()
      .applySessions([
        sessionRow({ id, metadata: { path: '/work', host: 'desk', machineId: 'm', ...metadata } }),
      ]);
    storage.setState(({ sessionMessages }) => ({
      sessionMessages: new Map(sessionMessages).set(id, transcript),
    }));
  });
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  details.length = 0;
  storage.setState(storage.getInitialState(), true);
  // What the user did with a conversation ends with the account.
  noteAccountChange();
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  act(() => root.unmount());
  document.body.replaceChildren();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('a turn shows dots, then its thinking, then its answer, and renders no message and no finished paragraph again', async () => {
  hold('a', [userText('u')]);
  await draw();
  drawn.length = 0;
  stream({ kind: 'stream-start' });
  expect(document.querySelector('[aria-label="assistant thinking"]')).not.toBeNull();
  stream({ kind: 'thinking-delta', text: 'let me\n  see' });
  expect(text()).toBe('[u resend]let me see');
  for (const piece of ['on', 'e\n\ntw', 'o\n']) stream({ kind: 'text-delta', text: piece });
  expect(text()).toBe('[u resend]one\ntwo\n');
  expect(drawn).toEqual(['on', 'one\n', 'tw', 'two\n']);

  act(() => storage.getState().markLiveStreamInterrupted('a', true));
  expect(text()).toBe('[u resend]one two ');
});

test('no dots move while the agent waits for an answer to its card', async () => {
  const showsDots = () => document.querySelector('[aria-label="assistant thinking"]') !== null;
  hold('a', [userText('u'), toolCall('q', { name: 'decision', result: { cardId: 'k' } })]);
  const answer = (status: string) =>
    act(() => useDecisionDockStore.setState({ cards: [testCard({ id: 'k', status })] }));
  answer('pending');
  await draw();
  stream({ kind: 'stream-start' });
  expect(showsDots()).toBe(false);
  answer('answered');
  expect(showsDots()).toBe(true);
});

test('history that a fork contains itself offers no actions, and the parent is not shown a second time', async () => {
  const contextSnapshot = { visibleHistoryMaterialized: true, inheritedVisibleLastMessageId: 'r1' };
  hold('parent', [userText('p')]);
  hold('a', [userText('u1'), agentText('r1'), userText('u2'), agentText('r2')], { contextSnapshot });
  await draw({ parentThreadId: 'parent' });
  expect(text()).toBe('[u1][r1]Earlier conversation (before the branch)[u2 resend][r2 fork]');
});

test('earlier segments show three at a time, and those before a fresh start only on request', async () => {
  for (const id of ['s1', 's2', 's3', 's4']) hold(id, [userText(id)]);
  hold('old', [userText('old')], { continuedByKind: 'fresh' });
  await draw({ foldedSegmentIds: ['old'], continuedFromIds: ['s1', 's2', 's3', 's4'] });
  const continued = '[s2]Continued[s3]Continued[s4]Continued';
  expect(text()).toBe(`Show 1 earlier partView earlier conversationNew conversation below${continued}`);
  await press('View earlier');
  await press('Show 2 earlier parts');
  expect(text()).toBe(`[old]New conversation below[s1]Continued${continued}`);
});

test('a segment that the store lacks is requested from the machine three times, and then shown as missing', async () => {
  hold('a', []);
  machineGetSession.mockRejectedValueOnce(new Error('offline')).mockResolvedValue(null);
  await draw({ continuedFromIds: ['gone'] });
  expect(text()).toBe('Loading earlier conversation…');
  await act(() => vi.advanceTimersByTimeAsync(4800));
  expect([machineGetSession.mock.calls.length, sync.loadPinnedHistorySegment.mock.calls]).toEqual([
    3,
    [['gone']],
  ]);
  await act(async () => hold('gone', [], {}, { relayError: 'session_not_found' }));
  expect(text()).toBe('This earlier part is not available on this device.');
});

test('a segment that a machine could not return is loaded again when the machine is back', async () => {
  hold('a', []);
  hold('away', [], {}, { relayError: 'machine_offline' });
  await draw({ continuedFromIds: ['away'] });
  sync.refreshTranscript.mockClear();
  await act(async () => announceMachineReturns(new Set(['m']), ['a', 'away']));
  expect(sync.refreshTranscript).toHaveBeenCalledExactlyOnceWith('away');
});

test('steps stay open, and keep what they show, while calls before and after them begin and end', async () => {
  details.push(toolCall('c1', { result: 'output' }));
  hold('a', [toolCall('c1')]);
  await draw();
  await press('');
  expect(text()).toContain('[c1 output]');
  hold('a', [toolCall('c0'), toolCall('c1'), toolCall('c2', { state: 'running', input: { command: 'ls' } })]);
  expect(text()).toContain('[c0][c1 output][c2 ls]');
  hold('a', [toolCall('c0'), toolCall('c1'), toolCall('c2'), toolCall('c3', { state: 'running' })]);
  expect(text()).toContain('[c0][c1 output][c2 ls][c3]');
});

test('expanding a group whose call still runs in an idle session loads the transcript again, once', async () => {
  hold('a', [toolCall('c1', { state: 'running' })]);
  await draw();
  await press('');
  hold('a', [toolCall('c1', { state: 'running' }), toolCall('c2')]);
  expect(text()).toContain('[c1][c2]');
  expect(sync.reloadSessionMessages).toHaveBeenCalledOnce();
});

test('a tap on a quote leads to a message that came after the list first rendered, and unfolds it if it is tall', async () => {
  hold('a', [userText('u1')]);
  await draw();
  hold('a', [userText('u1'), agentText('r#1')]);
  const scrollBy = vi.spyOn(Element.prototype, 'scrollBy');
  await act(async () => requestReplyJump('a', 'r'));
  await act(() => vi.advanceTimersByTimeAsync(0));
  const key = userTextFoldKey('r#1');
  expect([scrollBy.mock.calls.length, getFoldChoice(key)]).toEqual([1, undefined]);
  rememberMeasuredHeight(key, 40);
  await act(() => vi.advanceTimersByTimeAsync(120));
  expect(getFoldChoice(key)).toBeUndefined();
  rememberMeasuredHeight(key, 4000);
  await act(() => vi.advanceTimersByTimeAsync(120));
  expect(getFoldChoice(key)).toBe(false);
});

test('a list that is mounted anew loads the row at which the reader was, and highlights nothing', async () => {
  conversationState('a').place = { rowId: 'r#1', messageId: 'r', path: [], share: 0 };
  hold('a', [userText('u1')]);
  const scrollBy = vi.spyOn(Element.prototype, 'scrollBy');
  const loads = requestsByHand<[sessionId: string, messageId: string], boolean>();
  vi.spyOn(sync, 'loadMessagesAround').mockImplementation(loads.ask);
  await draw();
  const load = loads.next();
  hold('a', [agentText('r#1'), userText('u0')]);
  await act(async () => load.answer(true));
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(load.args).toEqual(['a', 'r']);
  expect([peekMessageJump('a'), scrollBy.mock.calls.length]).toEqual([null, 0]);
});

test('a list takes over the place of the one that it replaces, however long that one was there', async () => {
  const place = { rowId: 'u1', messageId: 'u1', path: [], share: 0 };
  conversationState('a').place = place;
  hold('a', [userText('u1'), userText('u2')]);
  const replaceList = (key: string) =>
    act(async () => root.render(<ChatList key={key} session={sessionRow()} />));
  await replaceList('first');
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  await replaceList('second');
  expect(conversationState('a').place).toEqual(place);
});

test('a row that throws leaves a note in its place, and renders again when it changes', async () => {
  const note = 'This message cannot be shown.';
  const broken = { ...agentText('r'), text: 'throws' };
  vi.spyOn(console, 'error').mockImplementation(() => {});
  hold('old', [broken, userText('o')]);
  hold('a', [broken, userText('u')]);
  await draw({ continuedFromIds: ['old'] });
  stream({ kind: 'stream-start' });
  stream({ kind: 'text-delta', text: 'throws' });
  expect(text()).toBe(`${note}[o]Continued${note}[u resend]${note}`);

  stream({ kind: 'text-delta', text: ' no more' });
  hold('a', [agentText('r'), userText('u')]);
  expect(text()).toBe(`${note}[o]Continued[r][u resend]throws no more`);
});

test('the banner for a sync shows only when that takes long', async () => {
  hold('a', [userText('u')], {}, { isSyncing: true });
  await draw();
  act(() => vi.advanceTimersByTime(799));
  expect(text()).not.toContain('Loading latest');
  act(() => vi.advanceTimersByTime(1));
  expect(text()).toContain('Loading latest');
});
