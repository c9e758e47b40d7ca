/** Brings the list of a session's artifacts up to date. */
import { InflightDedupe } from '@/utils/InflightDedupe';
import type { SyncMembers } from '../engine/syncMembers';
import { requireMachineId } from '../ops/envelope';
import { listSessionArtifacts } from '../ops/sessionLists';
import { machineHasCapability } from '../socket/daemonCapabilities';
import { fetchDaemonHello } from '../socket/daemonHello';
import { MachineOfflineError } from '../socket/machineOffline';
import { EMPTY_ARTIFACTS } from '../store/emptyRecords';
import { storage } from '../store/storage';
import { mergePersistedSessionArtifact } from '../transcript/records/recordReaders';

/**
 * Calls for the same session and scope share one listing. The scope is part of the key, so a call
 * made after it has changed starts its own listing instead of joining one whose result will be
 * dropped.
 */
export class ArtifactRefresh {
  private readonly running = new InflightDedupe<void>();

  constructor(private readonly sync: Pick<SyncMembers, 'transcriptScopes'>) {}

  /** Rejects if the machine can't list them. */
  refresh(sessionId: string): Promise<void> {
    const scope = this.sync.transcriptScopes.captureScope(storage.getState(), sessionId);
    const owns = () => this.sync.transcriptScopes.ownsScope(storage.getState(), sessionId, scope);
    return this.running.run(JSON.stringify([sessionId, scope]), () => listArtifacts(sessionId, owns));
  }
}

async function listArtifacts(sessionId: string, owns: () => boolean): Promise<void> {
  const machineId = requireMachineId(sessionId);
  if (!storage.getState().daemonInfoByMachine.has(machineId)) await fetchDaemonHello(machineId);
  // Ownership is checked after each wait, and here before the offline check, so a superseded
  // refresh ends quietly instead of rejecting.
  if (!owns()) return;
  if (!storage.getState().daemonInfoByMachine.has(machineId)) throw new MachineOfflineError(machineId, null);
  if (!machineHasCapability(machineId, 'session-artifacts-v1')) return;
  // Holds the objects themselves, not their ids: an artifact that is replaced by a new object
  // during the request counts as news too.
  const previousArtifacts = new Set(currentArtifacts(sessionId));
  const listed = await listSessionArtifacts(sessionId);
  if (!owns()) return;
  // The transcript may have brought artifacts since the machine wrote its list.
  const news = currentArtifacts(sessionId).filter((artifact) => !previousArtifacts.has(artifact));
  // The machine's list is the base, and the news is merged into it one by one. If B arrives while
  // the machine lists A, B is merged into [A] rather than lost.
  storage.getState().applySessionArtifacts(sessionId, news.reduce(mergePersistedSessionArtifact, listed));
}

function currentArtifacts(sessionId: string) {
  return storage.getState().sessionArtifacts.get(sessionId) ?? EMPTY_ARTIFACTS;
}
