import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { resetDaemonTransportState } from '../daemonTransport';
import { storage } from '../store/storage';
import { machineRow } from '../store/testRecords.fixture';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { openOutbox, shown, stored } from './outbox.fixture';

const host = vi.hoisted(() => ({
  isThere: false,
  /** What "send_message_local" fails with. */
  failure: null as string | null,
}));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.isThere,
  invokeDesktopHost: async (command: string) =>
    command === 'norvo_host_ipc_info' ? { machineId: 'm' } : null,
  streamDesktopHost: async () => {
    if (host.failure !== null) throw host.failure;
  },
}));

const sessionRPC = vi.spyOn(apiSocket, 'sessionRPC');

let outbox: ReturnType<typeof openOutbox>;

beforeEach(() => {
  Object.assign(host, { isThere: false, failure: null });
  resetDaemonTransportState();
  sessionRPC.mockReset().mockResolvedValue({ success: true });
  outbox = openOutbox();
});

afterEach(() => {
  outbox.endOutbox();
  vi.unstubAllGlobals();
});

const send = (localId = 'm') => outbox.sendMessage('a', 'Yes', undefined, undefined, { localId });

test('a message past the outbox shows in its final form, and the transcript is read after it', async () => {
  const sent = send();
  expect(shown()).toEqual({ rows: ['m'], submissions: ['m sending'] });
  expect(await sent).toEqual({ accepted: true });
  expect(sessionRPC.mock.lastCall?.slice(0, 3)).toMatchObject([
    'a',
    'send-message-local',
    { text: 'Yes', id: 'm' },
  ]);
  expect(outbox.reloads).toEqual(['a']);
  outbox.clock.pass(5_000);
  expect(outbox.reloads).toEqual(['a', 'a']);
  outbox.upsertSessionMessages('a', [stored('m', 'Yes')]);
  expect(shown().rows).toEqual(['m']);

  await outbox.sendMessage('a', 'Go', undefined, undefined, { localId: 'n', skipOptimistic: true });
  expect(shown().rows).toEqual(['m']);
  outbox.members.transcriptScopes.invalidate();
  outbox.clock.pass(5_000);
  expect(outbox.reloads).toHaveLength(3);
  expect(await outbox.sendMessage('unknown', 'Hello?')).toEqual({ accepted: false });
});

test('a message that its machine refuses does not look sent', async () => {
  sessionRPC.mockRejectedValue(new Error('too long'));
  await expect(send()).rejects.toThrow('too long');
  expect(shown().rows).toEqual(['m failed']);
  outbox.upsertSessionMessages('a', [stored('m', 'Yes')]);
  expect(shown().rows).toEqual(['m']);
});

test('a message past the queue waits like all others while its machine is away', async () => {
  const { applyMachines } = storage.getState();
  applyMachines([machineRow({ active: false })]);
  const sent = send();
  await settled();
  expect(sessionRPC).not.toHaveBeenCalled();
  expect(shown()).toEqual({ rows: [], submissions: ['m queued'] });
  applyMachines([machineRow()]);
  expect(await sent).toEqual({ accepted: true });
  expect(shown()).toEqual({ rows: ['m'], submissions: ['m sending'] });
});

test.each([
  {
    meanwhile: 'the machine stores it',
    rows: ['m'],
    happens: () => outbox.upsertSessionMessages('a', [stored('m')]),
  },
  {
    meanwhile: 'a page replaces the transcript',
    rows: ['m failed'],
    happens: () => storage.getState().resetSessionMessages('a'),
  },
  { meanwhile: 'its session is deleted', rows: [], happens: () => storage.getState().deleteSession('a') },
])('a sending fails, and meanwhile $meanwhile', async ({ happens, rows }) => {
  sessionRPC.mockImplementation(async () => {
    happens();
    throw new Error('no answer');
  });
  await expect(send()).rejects.toThrow('no answer');
  expect(shown().rows).toEqual(rows);
});

test('nothing is sent for another account', async () => {
  let account = 1;
  apiSocket.bindIdentityEpoch(() => account);
  const sent = send();
  account = 2;
  await expect(sent).rejects.toThrow('Submission identity changed');
  expect(sessionRPC).not.toHaveBeenCalled();
});

test.each([
  { failure: null, accepted: true, relayed: 0, rows: ['m'] },
  { failure: 'unknown command', accepted: true, relayed: 1, rows: ['m'] },
  { failure: 'RPC request timed out after 30000ms', accepted: false, relayed: 0, rows: ['m failed'] },
])('beside a daemon, when the host says $failure', async ({ failure, accepted, relayed, rows }) => {
  Object.assign(host, { isThere: true, failure });
  expect(await send()).toEqual({ accepted });
  expect(sessionRPC).toHaveBeenCalledTimes(relayed);
  expect(shown().rows).toEqual(rows);
});

test('without an account there is no relay to fall back on', async () => {
  Object.assign(host, { isThere: true, failure: 'unknown command' });
  sessionRPC.mockRejectedValue(new Error('no handler'));
  expect(await send()).toEqual({ accepted: false });
  expect(sessionRPC).toHaveBeenCalledOnce();
  expect(shown().rows).toEqual(['m failed']);
});

test('a page in the browser pane leaves the sending to the main window', async () => {
  vi.stubGlobal('location', { pathname: '/pane/session/a' });
  const mainWindow = new BroadcastChannel('norvo.cefPaneBridge');
  const received = new Promise((resolve) => {
    mainWindow.onmessage = ({ data }) => resolve(data);
  });
  expect(await send()).toEqual({ accepted: false });
  expect(await received).toMatchObject({
    kind: 'send-message',
    payload: { sessionId: 'a', text: 'Yes', images: [], localId: 'm' },
  });
  mainWindow.close();
  await settled();
  expect(sessionRPC).not.toHaveBeenCalled();
  expect(shown().rows).toEqual(['m']);
});
