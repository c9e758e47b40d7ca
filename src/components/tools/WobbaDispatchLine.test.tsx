// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import type { ThreadLineRow } from '@/components/ui/ThreadLineRow';
import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { createEmptySessionMessages } from '@/sync/store/emptyRecords';
import { storage } from '@/sync/store/storage';
import { toolCall, userText } from '@/sync/transcript/items/displayMessages.fixture';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { WobbaDispatchLine } from './WobbaDispatchLine';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
const drawn = vi.hoisted(() => ({ rows: [] as Parameters<typeof ThreadLineRow>[0][] }));
vi.mock('@/components/ui/ThreadLineRow', () => ({
  ThreadLineRow: (props: Parameters<typeof ThreadLineRow>[0]) => {
    drawn.rows.push(props);
    return props.title;
  },
}));
vi.mock('@/components/navigation/conversationRelations', () => ({ useOpenWobbaThread: () => () => {} }));

const LINES = 50;
const thread = (index: number, more: Partial<WobbaThread> = {}): WobbaThread => ({
  threadId: `t${index}`,
  status: 'running',
  title: `Bed ${index}`,
  ...more,
});
const dispatches = Array.from({ length: LINES }, (_, index) =>
  toolCall(`d${index}`, { name: 'dispatch_task', callId: `c${index}`, result: { session_id: `t${index}` } }),
);
const talk = Array.from({ length: 2000 }, (_, index) => userText(`u${index}`, index));

const root = createRoot(document.body.appendChild(document.createElement('div')));
const show = (messages: readonly DisplayMessage[]) =>
  act(() =>
    storage.setState({ sessionMessages: new Map([['s', { ...createEmptySessionMessages(), messages }]]) }),
  );
const showThreads = (threads: readonly WobbaThread[]) =>
  act(() => useWobbaStore.getState().setThreads('w', threads));
const redrawn = () => drawn.rows.splice(0).map(({ threadId, status }) => `${threadId} ${status}`);

beforeEach(() => {
  show([...dispatches, ...talk]);
  act(() =>
    root.render(
      dispatches.map(({ id, tool }) => <WobbaDispatchLine key={id} wobbaId="w" tool={tool} sessionId="s" />),
    ),
  );
  expect(redrawn()[1]).toBe('pending-c1 running');
  showThreads(dispatches.map((_, index) => thread(index)));
  expect(redrawn()).toHaveLength(LINES);
});
afterEach(() => {
  act(() => root.render(null));
  showThreads([]);
});

test('only lines whose content has changed render again', () => {
  show([...dispatches, ...talk, userText('new')]);
  expect(redrawn()).toEqual([]);
  showThreads(
    dispatches.map((_, index) => thread(index, index === 7 ? { status: 'done' } : { aliasIds: ['x'] })),
  );
  expect(redrawn()).toEqual(['t7 done']);
});

test('a line goes when its thread has reported, also after the thread was archived', () => {
  const report = { ...userText('owner-report:t3:1'), text: '[Task Complete] Dig t3\nDone' };
  show([...dispatches, ...talk, report]);
  expect(redrawn()).toEqual([]);
  expect(document.body.textContent).toContain('Bed 2Bed 4');
  showThreads(dispatches.map((_, index) => thread(index)).filter(({ threadId }) => threadId !== 't3'));
  expect(document.body.textContent).toContain('Bed 2Bed 4');
});
