import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import { uiFailureText } from '@/text/presentationFailure';
import type { PublicPagePort } from './publicPageDocument';
import { createPublicPageSession } from './publicPageSession';

const { insideDesktop } = vi.hoisted(() => ({ insideDesktop: vi.fn() }));
vi.mock('@/utils/tauri', () => ({ isTauri: insideDesktop, frontendLog: () => {} }));

const PAGE = { pluginId: 'p', pageId: 'report', sessionId: 's' };
const PROPOSAL = {
  ...PAGE,
  channel: 'c',
  workdir: '/home',
  proposal: { capabilities: ['sessions.outputs.v1'], expiresAt: 1 },
  documentEpoch: 3,
  digest: 'd',
  html: '<p>Report',
};
const CAPABILITIES = ['public-page-broker-v1', 'public-page-result-permissions-v1'];

let machine: ReturnType<typeof manualCalls<[string, string, unknown], unknown>>;
const calls = () =>
  machine.calls.map(({ args: [, method] }) => method).filter((method) => method !== '__rpc.hello');

beforeEach(() => {
  insideDesktop.mockReturnValue(true);
  machine = manualCalls();
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(machine.call);
});

async function openProposal() {
  const session = createPublicPageSession({ machineId: 'm', ...PAGE });
  const prepared = session.prepare();
  for (const index of [0, 1]) {
    await vi.waitFor(() => expect(machine.calls).toHaveLength(index + 1));
    await machine.answer(index, { capabilities: CAPABILITIES });
  }
  await vi.waitFor(() => expect(machine.calls).toHaveLength(3));
  return { session, prepared };
}

const endingOf = ({ state }: ReturnType<typeof createPublicPageSession>) => {
  const shown = state.getState();
  return shown.phase === 'ended' ? uiFailureText(shown.failure) : shown.phase;
};

test('an approval that arrives after the user has denied is ignored, and a second press sends nothing', async () => {
  const { session, prepared } = await openProposal();
  await machine.answer(2, { success: true, data: PROPOSAL });
  await prepared;
  const approving = session.approve();
  void session.approve();
  expect(calls()).toEqual(['public-page-prepare', 'public-page-approve']);
  expect(machine.calls[3]?.args[2]).toEqual({ channel: 'c', digest: 'd', documentEpoch: 3, confirm: true });
  session.deny();
  await machine.answer(3, { approved: true });
  await approving;
  expect(endingOf(session)).toBe('Access denied.');
  expect(calls().at(-1)).toBe('public-page-close');
});

test('only a request in the agreed form passes, to the machine and on the channel that the user has approved', async () => {
  const { session, prepared } = await openProposal();
  await machine.answer(2, { success: true, data: PROPOSAL });
  await prepared;
  for (const [index, approved] of [undefined, true].entries()) {
    expect(endingOf(session)).toBe('consent');
    const approving = session.approve();
    await machine.answer(3 + index, { approved });
    await approving;
  }
  const shown = session.state.getState();
  const [, ticket] = /__norvoBootstrap: "(.+?)"/.exec('document' in shown ? shown.document : '') ?? [];
  const posted: Record<string, unknown>[] = [];
  const port: PublicPagePort = { postMessage: (data) => posted.push(data), close() {}, onmessage: null };
  const say = (data: unknown) =>
    port.onmessage?.call(new MessageChannel().port1, new MessageEvent('message', { data }));
  session.offer(ticket, [port]);
  session.noteLoad();
  say({ probe: posted[0]?.probe, loaded: true });

  const request = { __norvo: true, id: 'r', method: 'read' };
  for (const change of [{ __norvo: 1 }, { id: 1 }, { method: ['read'] }])
    say({ request: { ...request, ...change } });
  say({ request: 'read' });
  expect(machine.calls).toHaveLength(5);
  say({ request: { ...request, params: { last: 2 }, channel: 'other', apiVersion: 9 } });
  expect(machine.calls[5]?.args.slice(0, 3)).toEqual([
    'm',
    'public-page-call',
    { channel: 'c', request: { requestId: 'r', apiVersion: 1, method: 'read', params: { last: 2 } } },
  ]);
  await machine.answer(5, 'Beans');
  say({ request });
  await machine.fail(6, new Error('not allowed'));
  expect(posted.slice(2)).toEqual([
    { reply: { __norvoReply: true, id: 'r', success: true, data: 'Beans' } },
    { reply: { __norvoReply: true, id: 'r', success: false, error: 'not allowed' } },
  ]);
});

test('a channel that opens after the page has gone is closed', async () => {
  const { session, prepared } = await openProposal();
  session.close();
  await machine.answer(2, { success: true, data: PROPOSAL });
  await prepared;
  expect(machine.calls.at(-1)?.args.slice(1, 3)).toEqual(['public-page-close', { channel: 'c' }]);
  expect(endingOf(session)).toBe('preparing');
});

test('outside of the desktop app no request is sent', async () => {
  insideDesktop.mockReturnValue(false);
  const session = createPublicPageSession({ machineId: 'm', ...PAGE });
  await session.prepare();
  expect(endingOf(session)).toBe('Public plugin pages need the desktop app.');
  expect(machine.calls).toEqual([]);
});
