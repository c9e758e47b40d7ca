import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import { uiFailureText } from '@/text/presentationFailure';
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
