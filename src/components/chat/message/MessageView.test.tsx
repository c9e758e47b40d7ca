// @vitest-environment happy-dom
import { act, Profiler, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { loadLaterIcons } from '@/components/ui/icons/iconShapes';
import { ContextMenu, type ContextMenuOptions } from '@/components/ui/menu/contextMenu';
import { DONE_FEEDBACK_MS } from '@/hooks/useCopyFeedback';
import { Modal } from '@/modal';
import { noteAccountChange } from '@/sync/server/captureAccount';
import { storage } from '@/sync/store/storage';
import { sessionRow, textRecord, textRecords } from '@/sync/store/testRecords.fixture';
import { isEditing, keepMessageEdit } from '@/sync/submissions/transcriptEdits';
import { agentText, userText } from '@/sync/transcript/items/displayMessages.fixture';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { WobbaShellContext } from '../displayMode';
import { MessageView } from './MessageView';
import { type MessageViewProps, type ResendOutcome, sameMessageViewProps } from './turnActions';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('expo-router', () => ({}));
vi.mock('react-native-safe-area-context', () => ({}));

let root: ReturnType<typeof createRoot>;
const draw = (element: ReactNode) => act(async () => root.render(element));
const row = (message: DisplayMessage, more?: Partial<MessageViewProps>) => (
  <MessageView message={message} metadata={null} sessionId="a" {...more} />
);
const find = (testID: string) => document.querySelector<HTMLElement>(`[data-testid="${testID}"]`);
const press = (testID: string) => act(async () => (find(testID) ?? expect.fail(`no ${testID}`)).click());
const pressLabel = (label: string) =>
  act(async () => document.querySelector<HTMLElement>(`[aria-label="${label}"]`)?.click());

function menuKeys(testID: string): string[] {
  const open = vi
    .spyOn(ContextMenu, 'open')
    .mockClear()
    .mockImplementation(() => {});
  find(testID)?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
  const options: ContextMenuOptions | undefined = open.mock.lastCall?.[0];
  return options?.entries.map(({ key }) => key) ?? [];
}

beforeAll(loadLaterIcons);
beforeEach(() => {
  storage.getState().applySessions([sessionRow()]);
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  act(() => root.unmount());
  document.body.replaceChildren();
  keepMessageEdit('a', 'u', null);
  vi.useRealTimers();
});

test('new callbacks render no row; a new title or a pending action does', () => {
  const message = agentText('m');
  const props = (title: string, pending: boolean): MessageViewProps => ({
    message,
    metadata: null,
    sessionId: 'a',
    turnForkAction: { pending, onPress: () => {} },
    turnPluginActions: [{ id: 'p', title, run: async () => {} }],
  });
  const others = [
    props('Save', false),
    props('Keep', false),
    props('Save', true),
    { ...props('Save', false), turnForkAction: undefined },
  ];
  expect(others.map((other) => sameMessageViewProps(props('Save', false), other))).toEqual([
    true,
    false,
    false,
    false,
  ]);
});

test('another message, another session or a file renders only the row that it concerns', async () => {
  const { upsertSessionMessages, applySessions, applySessionArtifacts } = storage.getState();
  const file = {
    id: 'f',
    sessionId: 'a',
    canonicalPath: '/out/Text 2',
    updatedAtMs: 1,
    kind: 'file',
    status: 'available',
  };
  upsertSessionMessages('a', textRecords(1, 3));
  const drawn: string[] = [];
  await draw(
    storage
      .getState()
      .sessionMessages.get('a')
      ?.messages.map((message) => (
        <Profiler key={message.id} id={message.id} onRender={(id) => drawn.push(id)}>
          {row(message)}
        </Profiler>
      )),
  );
  await act(() => vi.dynamicImportSettled());
  drawn.length = 0;
  await act(async () => applySessionArtifacts('a', [file]));
  expect(new Set(drawn)).toEqual(new Set(['r2#0']));
  drawn.length = 0;
  await act(async () => upsertSessionMessages('a', [textRecord(4)]));
  await act(async () => applySessions([sessionRow({ id: 'b' })]));
  expect(drawn).toEqual([]);
});

test('menus offer what the message and the mode allow, in order', async () => {
  const compact = (element: ReactNode) => draw(<WobbaShellContext value={true}>{element}</WobbaShellContext>);
  const offers = {
    turnForkAction: { pending: false, onPress: () => {} },
    turnPluginActions: [{ id: 'p', title: 'Save', run: async () => {} }],
    userTurnBranchAction: { pending: false, onSubmit: async () => 'sent' as const },
  };
  await compact(row(agentText('m', { error: { message: 'no', recoverable: false } }), offers));
  expect(menuKeys('agent-bubble')).toEqual(['report-issue', 'reply', 'copy', 'plugin-p', 'fork']);
  await compact(row({ ...userText('u'), meta: { deliveryState: 'sending' } }, offers));
  expect(menuKeys('user-bubble')).toEqual(['reply']);
  expect(find('user-message-copy')).toBeNull();
  await draw(row(userText('u'), offers));
  for (const place of ['user-bubble', 'user-message-copy'])
    expect(menuKeys(place)).toEqual(['copy', 'edit-resend', 'resend']);
});

test.each<[ResendOutcome, boolean]>([
  ['declined', true],
  ['failed', true],
  ['sent', false],
])('an edit that ends %s comes back into the editor: %s', async (outcome, comesBack) => {
  const onSubmit = vi.fn(async () => outcome);
  await draw(
    row(
      { ...userText('u'), text: ' as sent ', displayText: 'as shown' },
      { userTurnBranchAction: { pending: false, onSubmit } },
    ),
  );
  await press('user-message-edit');
  await pressLabel('Send');
  expect(onSubmit).toHaveBeenCalledExactlyOnceWith('as sent');
  expect(document.querySelector('textarea')?.value).toBe(comesBack ? 'as sent' : undefined);
});

test.each(['Cancel', 'Send'])('changed words outlive a reload until "%s" is done', async (end) => {
  let finish = () => {};
  const sent = new Promise<'sent'>((resolve) => {
    finish = () => resolve('sent');
  });
  const onSubmit = () => sent;
  const message = row(userText('u'), { userTurnBranchAction: { pending: false, onSubmit } });
  const editor = () => document.querySelector('textarea');
  const reload = async () => {
    await draw(null);
    // Like a reload, it leaves only what is stored.
    noteAccountChange();
    await draw(message);
  };
  await draw(message);
  await press('user-message-edit');
  await act(async () => {
    Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')?.set?.call(editor(), 'changed');
    editor()?.dispatchEvent(new Event('input', { bubbles: true }));
  });
  await reload();
  expect(editor()?.value).toBe('changed');
  await pressLabel(end);
  await reload();
  expect(editor()?.value).toBe(end === 'Send' ? 'changed' : undefined);
  await act(async () => finish());
  await reload();
  expect(editor()).toBeNull();
});

test('a picture without words can be sent again', async () => {
  const onSubmit = vi.fn(async () => 'sent' as const);
  const picture = { ...userText('u'), text: '', images: [{ url: 'https://a.b/c.png' }] };
  await draw(row(picture, { userTurnBranchAction: { pending: false, onSubmit } }));
  await press('user-message-resend');
  expect(onSubmit).toHaveBeenCalledOnce();
});

test('no edit is left of a message that a new one has replaced, though that could not be sent', async () => {
  const onSubmit = async () => {
    await draw(null);
    return 'failed' as const;
  };
  await draw(row(userText('u'), { userTurnBranchAction: { pending: false, onSubmit } }));
  await press('user-message-edit');
  await pressLabel('Send');
  expect(isEditing('a')).toBe(false);
});

test('leaving the editor with the keyboard returns the focus to the edit button', async () => {
  await draw(row(userText('u'), { userTurnBranchAction: { pending: false, onSubmit: async () => 'sent' } }));
  await press('user-message-edit');
  const key = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true });
  await act(async () => document.querySelector('textarea')?.dispatchEvent(key));
  expect(document.activeElement).toBe(find('user-message-edit'));
});

test.each([
  ['card-reply-c1', true],
  ['u', false],
])('the failed message %s offers another try: %s', async (id, offers) => {
  await draw(row({ ...userText(`${id}#0`), meta: { deliveryState: 'failed', deliveryError: 'Offline' } }));
  expect(find('message-failed')).not.toBeNull();
  expect(document.body.textContent.includes('OfflineRetry')).toBe(offers);
});

test('an older reply is split into quote and body, unless the message names its quote itself', async () => {
  const older = { ...userText('u'), text: '回复消息 m1：\n> quoted\n\nbody' };
  await draw(row(older));
  expect([find('reply-quote')?.textContent, find('user-bubble')?.textContent]).toEqual([
    'quoted',
    'quotedbody',
  ]);
  await draw(row({ ...older, meta: { replyTo: { excerpt: 'named' } } }));
  expect(find('reply-quote')).toBeNull();
  expect(find('user-bubble')?.textContent).toMatch(/^named回复消息/);
});

test('a plugin action is busy, then done for a moment; its failure is shown', async () => {
  vi.useFakeTimers();
  const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});
  let finish = () => {};
  const run = vi
    .fn<() => Promise<void>>()
    .mockRejectedValueOnce(new Error('Full'))
    .mockReturnValueOnce(
      new Promise((resolve) => {
        finish = resolve;
      }),
    );
  const button = 'agent-message-plugin-p';
  await draw(row(agentText('m'), { turnPluginActions: [{ id: 'p', title: 'Save', run }] }));
  const idle = find(button)?.innerHTML;

  await press(button);
  expect(alert).toHaveBeenCalledExactlyOnceWith('Save failed', 'Full');
  expect(find(button)?.innerHTML).toBe(idle);
  await press(button);
  await press(button);
  expect(run).toHaveBeenCalledTimes(2);
  await act(async () => finish());
  expect(find(button)?.innerHTML).not.toBe(idle);
  await act(() => vi.advanceTimersByTimeAsync(DONE_FEEDBACK_MS));
  expect(find(button)?.innerHTML).toBe(idle);
});
