/**
 * Sources of messages stay mounted in a conversation that is archived, also when its persona is deleted. What arrives
 * there then shows in no list.
 */
import { settleWithin } from '@/net/withTimeout';
import { t } from '@/text';
import {
  type InboxSourceSession,
  machineInboxSourceSessions,
  machineInboxSourceSessionsStrict,
} from '../ops/inboxSources';
import { machineGetSession } from '../ops/sessionLists';
import { machineWobbaList } from '../ops/wobbas';
import { storage } from '../store/storage';
import { mountedSourceLabel } from './mountedConversations';

/** A question isn't delayed any longer by a machine that doesn't answer. */
const QUESTION_WAIT_MS = 3_000;

/** Null if no source delivers to these conversations. */
export async function mountWarning(
  machineId: string,
  isArchivedThen: (sessionId: string) => boolean,
): Promise<string | null> {
  const reading = settleWithin(machineInboxSourceSessions(machineId), QUESTION_WAIT_MS, 'late');
  const mounts = await reading.catch(() => []);
  const names = mounts.filter(({ sessionId }) => isArchivedThen(sessionId)).map(mountedSourceLabel);
  if (names.length === 0) return null;
  return t('inbox.archiveMountWarning', { names: names.join(', '), page: t('connectors.tabConnectors') });
}

/** Where a machine's sources are mounted, for views that say how a source stands. */
export async function readMarkedMounts(
  ...request: Parameters<typeof machineInboxSourceSessionsStrict>
): Promise<InboxSourceSession[]> {
  return markArchivedMounts(request[0], await machineInboxSourceSessionsStrict(...request));
}

/** Marks the mounts in archived conversations. */
export async function markArchivedMounts(
  machineId: string,
  mounts: readonly InboxSourceSession[],
): Promise<InboxSourceSession[]> {
  const archived = new Set<string>();
  let wobbas: ReturnType<typeof machineWobbaList> | null = null;
  const listWobbas = () => {
    wobbas ??= machineWobbaList(machineId);
    return wobbas;
  };
  for (const id of new Set(mounts.map(({ sessionId }) => sessionId))) {
    if (await isArchived(machineId, id, listWobbas).catch(() => false)) archived.add(id);
  }
  return mounts.map((mount) => ({ ...mount, isArchived: archived.has(mount.sessionId) }));
}

async function isArchived(
  machineId: string,
  sessionId: string,
  listWobbas: () => ReturnType<typeof machineWobbaList>,
): Promise<boolean> {
  const { sessions } = storage.getState();
  const session = sessions.get(sessionId) ?? (await machineGetSession(machineId, sessionId));
  if (session && !session.projection?.visibility?.archived) return false;
  // An earlier conversation of a persona shows in its current one.
  const wobbas = await listWobbas();
  return !wobbas.some(
    ({ mainThreadId, continuationChain }) =>
      mainThreadId === sessionId || continuationChain?.includes(sessionId),
  );
}
