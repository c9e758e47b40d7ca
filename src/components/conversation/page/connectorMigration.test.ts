import { beforeEach, expect, test, vi } from 'vitest';
import { runConnectorMigration } from './connectorMigration';

const { alert, show, exportSource, templates, targets, move } = vi.hoisted(() => ({
  alert: vi.fn(),
  show: vi.fn(),
  exportSource: vi.fn(),
  templates: vi.fn(),
  targets: vi.fn(),
  move: vi.fn(),
}));
vi.mock('@/modal', () => ({ Modal: { alert, show } }));
vi.mock('@/components/inbox/migration/MigrationTargetModal', () => ({ MigrationTargetModal: () => null }));
vi.mock('@/sync/ops/connectorExport', () => ({ exportConnectorSource: exportSource }));
vi.mock('@/sync/ops/inboxSources', () => ({ machineInboxConnectorTemplates: templates }));
vi.mock('@/sync/inbox/connectorMove', () => ({
  fetchMigrationTargets: targets,
  migrateConnectorToMachine: move,
}));

const CONNECTOR = { platform: 'mail', connectorCredential: 'sealed', vaultLocked: false };
const NORTH = { machineId: 'n', kind: 'site', eligible: true, regionId: 'north' };
const SOUTH = { ...NORTH, machineId: 's', regionId: 'south' };

const notIn = (driver: string, ...excludedRegions: string[]) => ({
  driver,
  regionConstraint: { excludedRegions, unavailableTitle: `Not for ${driver}` },
});
const choose = (choice: object | null) =>
  show.mockImplementation(({ props, onClosed }) => {
    if (choice) props.onResolve(choice);
    onClosed();
    return 'dialog';
  });

beforeEach(() => {
  vi.resetAllMocks();
  exportSource.mockResolvedValue({
    success: true,
    platform: 'mail',
    messageCount: 3,
    connectors: [CONNECTOR],
  });
  templates.mockResolvedValue([]);
  targets.mockResolvedValue([NORTH, SOUTH]);
  move.mockResolvedValue({ ok: true });
  choose({ targetMachineId: 's', kind: 'site' });
});

test('it offers the machines that can run the connector, and moves it to the chosen machine', async () => {
  templates.mockResolvedValue([notIn('mail'), notIn('mail', 'north'), notIn('chat', 'south')]);
  await runConnectorMigration('m', 'inbox');
  expect(show.mock.lastCall?.[0].props).toMatchObject({ targets: [SOUTH] });
  expect(move).toHaveBeenCalledExactlyOnceWith({
    sourceMachineId: 'm',
    targetMachineId: 's',
    source: 'inbox',
  });
  expect(alert.mock.calls).toEqual([['Conversation moved', expect.any(String)]]);
});

test('without a choice it shows nothing', async () => {
  choose(null);
  await runConnectorMigration('m', 'inbox');
  expect(move).not.toHaveBeenCalled();
  expect(alert).not.toHaveBeenCalled();
});

const exported = (connector: object) => () =>
  exportSource.mockResolvedValue({ success: true, connectors: [CONNECTOR, connector] });
const ending = (code: string, detail?: string) => () => move.mockResolvedValue({ ok: false, code, detail });

test.each([
  [
    /^Could not.*: Switched off$/,
    () => exportSource.mockResolvedValue({ success: false, message: 'Switched off' }),
  ],
  [/^Could not.*still locked/, exported({ vaultLocked: true })],
  [/^Could not.*has no credential/, exported({ vaultLocked: false })],
  [/^Cannot.*no other machine/, () => targets.mockResolvedValue([])],
  [
    /^Not for chat: /,
    () => {
      exported({ ...CONNECTOR, platform: 'chat' })();
      templates.mockResolvedValue([notIn('mail', 'north'), notIn('chat', 'north', 'south')]);
    },
  ],
  [/^Could not.*Refresh/, ending('commit_unconfirmed')],
  [/^Could not.*Do not repeat the move\.\nbusy$/, ending('local_cleanup_unconfirmed', 'busy')],
  [/^Could not.*: disk_full: 3 GB$/, ending('disk_full', '3 GB')],
  [/^Could not.*: disk_full$/, ending('disk_full')],
  [/^Could not.*: Gone away$/, () => move.mockRejectedValue(new Error('Gone away'))],
])('it shows once why nothing moved: %s', async (message, cause) => {
  cause();
  await runConnectorMigration('m', 'inbox');
  expect(alert.mock.calls.map((words) => words.join(': '))).toEqual([expect.stringMatching(message)]);
});
