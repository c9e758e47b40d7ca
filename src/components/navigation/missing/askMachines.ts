/*
 * Asks machines for a session and brings the stores in line with the answer. A found session is
 * put into the store, and one that is surely gone is forgotten and marked. Whatever leaves doubt
 * comes back as 'unknown', on which `searchForSession` tries again.
 */
import { forgetRecentSession } from '@/sync/cache/recentSessions';
import { forgetExplicitSession } from '@/sync/engine/sessionPruning';
import { ensureLocalMachineId } from '@/sync/localMachineId';
import { isMachineReachable } from '@/sync/machines/machinePresence';
import { resolveTargetMachineId } from '@/sync/machines/machineSelection';
import { machineProbeSession } from '@/sync/ops/sessionLists';
import { readSessionRow } from '@/sync/ops/sessionRow';
import { clearSessionGone, markSessionGone } from '@/sync/session/goneSessions';
import { resolveSessionAcrossMachines, type SessionProbeResult } from '@/sync/sessionExistence';
import { machinesInOrder } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';

const LOCAL_MACHINE_WAIT_MS = 1500;

/**
 * Looks for a session that isn't loaded: on the machine that the URL names, or else on all machines that are online.
 */
export async function askMachines(
  sessionId: string,
  explicitMachineId: string | undefined,
): Promise<SessionProbeResult['kind']> {
  // A named machine makes the local one irrelevant, so there is no wait for its id. If the id
  // can't be had, the search goes on without it.
  const localMachineId = explicitMachineId
    ? null
    : await ensureLocalMachineId({ waitMs: LOCAL_MACHINE_WAIT_MS }).catch(() => null);
  // Read before the requests, so that `applySessions` gets the rows as they were when the search
  // began, not as they are when the answer arrives.
  const { machines, sessions: rowsAtRequestStart, applySessions } = storage.getState();
  const listed = machinesInOrder(machines);
  const probed = new Set<string>();
  const result = await resolveSessionAcrossMachines({
    sessionId,
    machines: listed,
    explicitMachineId,
    preferredMachineId: resolveTargetMachineId({ machines: listed }),
    localMachineId,
    isOnline: (machine) => isMachineReachable(machine, localMachineId),
    // Notes who was really asked. With `desk` and `laptop` listed but only `desk` asked, "not
    // found" becomes 'unknown' below.
    probe: (machineId, id) => {
      probed.add(machineId);
      return machineProbeSession(machineId, id);
    },
  });
  if (result.kind === 'found') {
    const row = readSessionRow(result.session, result.machineId);
    // A row that can't be read must not count as found, since nothing would be loaded.
    if (!row) return 'unknown';
    clearSessionGone(sessionId);
    applySessions([row], rowsAtRequestStart);
    // It was archived here a moment ago.
    if (!storage.getState().sessions.has(row.id)) return 'unknown';
  } else if (result.kind === 'notFound') {
    // The session may be on a computer that is switched off.
    if (!explicitMachineId && listed.some(({ id }) => !probed.has(id))) return 'unknown';
    // Reached only if the named machine, or else each listed one, was asked.
    forgetRecentSession(sessionId);
    forgetExplicitSession(sessionId);
    markSessionGone(sessionId);
  }
  return result.kind;
}
