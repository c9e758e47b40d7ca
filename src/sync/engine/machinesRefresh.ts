/**
 * Keeps the list of machines: this device's own from the daemon beside the app, the account's from the server. Then it
 * fetches the capabilities and the snapshot of each one that can be reached.
 */
import { z } from 'zod';
import { hasLocalDaemon } from '@/platform/localDaemon';
import {
  isMachineReachable,
  mergeMachinePresence,
  sessionFanoutKey,
  thawPresenceClock,
} from '@/sync/machines/machinePresence';
import { captureAccount } from '@/sync/server/captureAccount';
import { readRows } from '@/utils/lenient';
import { hasPassedFor, noteTime, nowOf } from '@/utils/otherClocks';
import { frontendLog } from '@/utils/tauri';
import { MachineMetadataSchema } from '../session/machineMetadata';
import { fetchDaemonHello } from '../socket/daemonHello';
import { getLocalHostInfo, type LocalHostInfo } from '../socket/localHost';
import { storage } from '../store/storage';
import type { Machine } from '../store/types';
import type { Encryption } from './codec';
import type { FirstLoads } from './firstLoads';
import { InvalidateSync } from './invalidateSync';
import { applyMachinePresence, presencePushed } from './machinePresenceChange';
import { type HelloRead, type MachineToPrime, planMachinePriming } from './machinePriming';
import { fetchMachineSnapshot } from './machineSnapshot';
import type { SyncContext } from './syncContext';
import type { SyncMembers } from './syncMembers';

/** How long a daemon may take to start. */
const LOCAL_HOST_WAIT_MS = 12_000;

const MachineRowSchema = z.object({
  id: z.string(),
  seq: z.number(),
  createdAt: z.number(),
  updatedAt: z.number(),
  active: z.boolean(),
  activeAt: z.number(),
  metadata: z.string().nullish(),
  metadataVersion: z.number(),
  hostState: z.string().nullish(),
  hostStateVersion: z.number().nullish(),
});

type MachineRow = z.infer<typeof MachineRowSchema>;

export function createMachinesRefresh(
  context: SyncContext & Pick<FirstLoads, 'finishFirstLoad'>,
  sync: Pick<SyncMembers, 'refreshSessionsOfReturned' | 'sessionsSync'>,
) {
  const machinesSync = new InvalidateSync(fetchMachines);
  const hellos = new Map<string, HelloRead>();
  let linkRecovered = true;
  let listedFor: string | null = null;

  async function fetchMachines(): Promise<void> {
    await Promise.all([showLocalMachine(), showAccountMachines()]);
    context.finishFirstLoad('machinesSync');
  }

  async function showLocalMachine(): Promise<void> {
    const machine = await loadLocalMachine();
    if (!machine) return;
    const { machines, applyMachines } = storage.getState();
    applyMachines([withNameOf(machine, machines.get(machine.id))]);
    prime([machine]);
    listSessionsOfNewMachines();
  }

  async function showAccountMachines(): Promise<void> {
    if (!context.hasServerAccess()) {
      if (!hasLocalDaemon()) storage.getState().applyMachines([], true);
      return;
    }
    const isCurrent = captureAccount();
    const startedAt = Date.now();
    frontendLog('📡 fetchMachines: starting...');
    const { answer, pushed } = await presencePushed.load(async () => {
      const response = await context.request('/v1/machines');
      if (!response.ok) throw new Error(`Failed to fetch machines: ${response.status}`);
      const rows = readRows(z.array(z.unknown()).parse(await response.json()), MachineRowSchema);
      const fetched = await Promise.all(rows.map((row) => readMachine(context.encryption, row)));
      return { response, rows, fetched };
    });
    if (!isCurrent()) return;
    noteServerTime(answer.response, answer.rows);
    const presence = new Map(pushed.map((change) => [change.id, change]));
    const fetched = answer.fetched.map((machine) => ({ ...machine, ...presence.get(machine.id) }));

    const { machines: current, localMachineId, applyMachines } = storage.getState();
    const local = current.get(localMachineId ?? '');
    // The daemon may have answered before the server's clock was known.
    const own = fetched.find(({ id }) => id === local?.id);
    const machines = [
      ...(local
        ? [{ ...withNameOf(local, own), activeAt: Math.max(local.activeAt, own?.activeAt ?? 0) }]
        : []),
      ...fetched
        .filter(({ id }) => id !== local?.id)
        .map((machine) => mergeMachinePresence(machine, current.get(machine.id))),
    ];
    // Before the write to the store, whose subscribers check which machines are online.
    thawPresenceClock(startedAt);
    applyMachines(machines, true);
    // Cached session lists still show those of a machine that is away as connected.
    for (const { id, active } of machines) applyMachinePresence(sync, id, active, current.get(id)?.active);
    frontendLog(
      `📡 fetchMachines: completed — ${machines.length} machines (total ${Date.now() - startedAt}ms)`,
    );
    prime(machines);
    linkRecovered = false;
    listSessionsOfNewMachines();
  }

  function prime(machines: readonly Machine[]): void {
    const { daemonInfoByMachine, machineSnapshots, localMachineId } = storage.getState();
    const reachable = machines
      .filter((machine) => isMachineReachable(machine, localMachineId))
      .map(({ id, metadataVersion }) => ({
        id,
        metadataVersion,
        hasHello: daemonInfoByMachine.has(id),
        hasSnapshot: machineSnapshots.has(id),
      }));
    const { hello, snapshot } = planMachinePriming(reachable, hellos, linkRecovered);
    for (const machine of hello) void sayHello(machine);
    for (const { id } of snapshot) void fetchMachineSnapshot(id);
  }

  async function sayHello({ id, metadataVersion }: MachineToPrime): Promise<void> {
    const currentInfo = () => storage.getState().daemonInfoByMachine.get(id);
    const before = currentInfo();
    await fetchDaemonHello(id);
    // Without an answer, the next list causes another hello.
    if (currentInfo() !== before) hellos.set(id, { metadataVersion, readAt: Date.now() });
  }

  function listSessionsOfNewMachines(): void {
    const { machines, localMachineId } = storage.getState();
    const reachable = sessionFanoutKey(Object.fromEntries(machines), localMachineId);
    if (reachable === listedFor) return;
    listedFor = reachable;
    sync.sessionsSync.invalidate();
  }

  return {
    machinesSync,
    refreshMachines: () => machinesSync.invalidateAndAwait(),
    /** Events of the machines may have been missed, so the next run reads from them again. */
    noteMachineLinkRecovered: (): void => {
      linkRecovered = true;
    },
  };
}

/** A browser may hide the header. Then the server's clock shows at least the newest heartbeat of a machine that is there. */
function noteServerTime(response: Response, rows: readonly MachineRow[]): void {
  const sentAt = Date.parse(response.headers.get('Date') ?? '');
  const newest = Math.max(0, ...rows.flatMap(({ active, activeAt }) => (active ? activeAt : [])));
  if (Number.isFinite(sentAt)) noteTime('server', sentAt);
  else if (newest > 0 && !hasPassedFor('server', newest)) noteTime('server', newest);
}

async function readMachine(encryption: Encryption, row: MachineRow): Promise<Machine> {
  const { metadata, hostState, hostStateVersion, ...machine } = row;
  const codec = encryption.getMachineEncryption(row.id);
  const stateVersion = hostStateVersion ?? 0;
  return {
    ...machine,
    metadata: await codec.decryptMetadata(row.metadataVersion, metadata),
    hostState: (await codec.decryptHostState(stateVersion, hostState)) ?? null,
    hostStateVersion: stateVersion,
  };
}

/** This device as a machine; null without a daemon, or when it doesn't report its id in time. */
export async function loadLocalMachine(): Promise<Machine | null> {
  const info = await getLocalHostInfo({ waitMs: LOCAL_HOST_WAIT_MS });
  if (!info?.machineId) return null;
  storage.getState().setLocalMachineId(info.machineId);
  return buildLocalShellMachine(info.machineId, info);
}

/** The server keeps the name that the user gave this computer. Its daemon reports only the name of the host. */
function withNameOf(local: Machine, listed: Machine | undefined): Machine {
  if (!local.metadata) return local;
  const { host, displayName } = listed?.metadata ?? {};
  const givenName = displayName === host ? undefined : displayName;
  return { ...local, metadata: { ...local.metadata, displayName: givenName || local.metadata.host } };
}

/** The daemon has just answered: it counts as alive whatever the server says. `now` is the server's time, as in its list. */
export function buildLocalShellMachine(id: string, info: LocalHostInfo, now = nowOf('server')): Machine {
  const metadata = MachineMetadataSchema.safeParse({ ...info, displayName: info.host }).data ?? null;
  return {
    id,
    seq: 0,
    createdAt: now,
    updatedAt: now,
    active: true,
    activeAt: now,
    metadata,
    metadataVersion: 0,
    hostState: null,
    hostStateVersion: 0,
  };
}
