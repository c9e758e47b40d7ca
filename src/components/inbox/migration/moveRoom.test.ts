/*
 * Runs a room's move to a site from the list of sites to the final alert, with the modal, the
 * export, the templates, the network and the move itself replaced by mocks. The code between them
 * is real, including the reading of the server's answer and the choice of words. Each test starts
 * from a move that succeeds and changes only what it needs before it calls run. The words are
 * compared as the user sees them, so the tests depend on the English texts.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { connectorSiteCapacityWarning } from '@/sync/api/apiConnectorSiteTargets';
import { moveRoomToSite } from './moveRoom';

/**
 * Vitest lifts the vi.mock calls above the imports, so the functions that their factories use must
 * be created through vi.hoisted to exist by then.
 */
const { alert, show, exportSource, templates, move, fetchSites } = vi.hoisted(() => ({
  alert: vi.fn(),
  show: vi.fn(),
  exportSource: vi.fn(),
  templates: vi.fn(),
  move: vi.fn(),
  fetchSites: vi.fn(),
}));
vi.mock('./ConnectorMachineMigrationDialog', () => ({ ConnectorMachineMigrationDialog: () => null }));
vi.mock('@/modal', () => ({ Modal: { alert, show } }));
vi.mock('@/sync/ops/connectorExport', () => ({ exportConnectorSource: exportSource }));
vi.mock('@/sync/ops/inboxSources', () => ({ machineInboxConnectorTemplates: templates }));
vi.mock('@/sync/inbox/connectorMove', () => ({ migrateConnectorToMachine: move }));
vi.mock('@/sync/api/authedFetch', () => ({ authedFetch: fetchSites }));
vi.mock('@/sync/server/serverConfig', () => ({ requireServerUrl: () => 'https://server' }));

const SITE = { machineId: 's', sitePrefix: 'shed', memGiB: 2, roomsHosted: 1, roomCapacity: 4 };
/**
 * The credential must not be empty, or the move would end before it asks for any sites.
 */
const CONNECTOR = { platform: 'mail', connectorCredential: 'sealed', vaultLocked: false };
const run = () => moveRoomToSite('m', { source: 'inbox', sessionId: 'x', displayName: 'Post' });

beforeEach(() => {
  // The reset also removes the implementations, so the defaults have to be set after it.
  vi.resetAllMocks();
  exportSource.mockResolvedValue({ success: true, messageCount: 3, sizeBytes: 9, connectors: [CONNECTOR] });
  templates.mockResolvedValue([]);
  // Builds a new Response for each call, since a body can be read only once. The second entry has
  // no machineId and must not reach the dialog.
  fetchSites.mockImplementation(async () => Response.json({ targets: [SITE, { sitePrefix: 'nameless' }] }));
  move.mockResolvedValue({ ok: true });
  // Plays the user who picks the site as soon as the dialog opens. The returned value has to be
  // truthy, because chooseTarget takes a falsy one as a dialog that didn't open.
  show.mockImplementation(({ props }) => {
    props.onResolve({ targetMachineId: 's' });
    return 'dialog';
  });
});

test('it moves to the chosen site', async () => {
  expect(await run()).toBe(true);
  // toMatchObject compares the length of arrays too, so this also proves that the entry without a
  // machineId was left out.
  expect(show.mock.lastCall?.[0].props).toMatchObject({ displayName: 'Post', sizeBytes: 9, targets: [SITE] });
  expect(move).toHaveBeenCalledExactlyOnceWith({
    sourceMachineId: 'm',
    targetMachineId: 's',
    source: 'inbox',
  });
  expect(alert.mock.lastCall).toEqual(['Moved to the site', expect.stringContaining('“Post”')]);
});

test('in an account without sites the dialog says so, and nothing moves', async () => {
  fetchSites.mockResolvedValue(Response.json({ targets: [] }));
  show.mockImplementation(({ onClosed }) => {
    onClosed();
    return 'dialog';
  });
  expect(await run()).toBe(false);
  // One dialog, no move and no alert: moveRoomToSite lets the dialog itself tell that there are no
  // sites, and closing it counts as no choice.
  expect([show.mock.calls.length, move.mock.calls.length, alert.mock.calls.length]).toEqual([1, 0, 0]);
});

/**
 * Returns a function, as the table below is built before beforeEach runs, whose reset would wipe a
 * mock that was set up right away.
 */
const refused = (body: BodyInit | null) => () =>
  fetchSites.mockResolvedValue(new Response(body, { status: 403 }));
const ending = (code: string) => () => move.mockResolvedValue({ ok: false, code });

test.each([
  [/: Pay first$/, refused('{"error":"unpaid","message":"Pay first"}')],
  [/: unpaid$/, refused('{"error":"unpaid"}')],
  [/: hosted-targets: 403$/, refused('<html>')],
  [
    /^No site in a suitable region: /,
    () => {
      fetchSites.mockResolvedValue(Response.json({ targets: [{ ...SITE, regionId: 'north' }] }));
      templates.mockResolvedValue([{ driver: 'mail', regionConstraint: { excludedRegions: ['north'] } }]);
    },
  ],
  [
    /certain that this machine has cleaned up\. Do not repeat the move\.$/,
    ending('local_cleanup_unconfirmed'),
  ],
  [/folder of its own/, ending('workspace_mismatch')],
  [/could not decrypt/, ending('package_decrypt_failed')],
])('it shows once why nothing moved: %s', async (message, cause) => {
  cause();
  expect(await run()).toBe(false);
  // Title and message are joined with ": ", so "Pay first" is matched as the end of the whole
  // alert. The array with one element makes a second alert fail the test.
  expect(alert.mock.calls.map((words) => words.join(': '))).toEqual([expect.stringMatching(message)]);
});

// The limit itself counts as full: with a capacity of 4, three conversations give no warning and
// four do.
test('a site is called full from its recommended number of conversations on', () => {
  const warningAt = (roomsHosted: number) => connectorSiteCapacityWarning({ ...SITE, roomsHosted });
  expect([warningAt(3), warningAt(4)]).toEqual([undefined, expect.stringContaining('up to 4')]);
});
