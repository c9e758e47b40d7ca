/** Merges the server's update of a session into the store's row. */
import { errorText } from '@/utils/errorText';
import type { AgentState } from '../session/agentState';
import { storage } from '../store/storage';
import type { Session } from '../store/types';
import type { SessionEncryption } from './codec';
import type { ApiUpdateBody, ApiUpdateContainer } from './updateSchemas';

export type UpdateSessionBody = Extract<ApiUpdateBody, { t: 'update-session' }>;

/**
 * Only 'applied' means that the store was written, and it doesn't promise that either record was
 * readable.
 */
export type UpdateSessionOutcome = 'unknown-session' | 'no-key' | 'removed-during-decrypt' | 'applied';

export type UpdateSessionContext = {
  /**
   * Has to return the current row at each call, not a snapshot: it is asked again after decoding
   * to notice a removal, and once more after the store was written.
   */
  getSession(sessionId: string): Session | null | undefined;
  getEncryption(
    sessionId: string,
  ): Pick<SessionEncryption, 'decryptAgentState' | 'decryptMetadata'> | null | undefined;
  invalidateSessions(): void;
  /**
   * Called after the store was written, and only if the update carried an agent state. If that was
   * unreadable, the listener gets the state that the row already had.
   */
  onAgentStateChanged?(sessionId: string, agentState: AgentState | null): void;
  debug?(text: string): void;
};

/**
 * A record that can't be read, as when a newer daemon wrote it, leaves the current one and its version in place: without its
 * metadata a session would belong to no machine.
 */
export async function applyUpdateSession(
  body: UpdateSessionBody,
  stamp: Pick<ApiUpdateContainer, 'createdAt' | 'seq'>,
  context: UpdateSessionContext,
): Promise<UpdateSessionOutcome> {
  const { id } = body;
  const known = context.getSession(id);
  if (!known) {
    context.invalidateSessions();
    return 'unknown-session';
  }
  const encryption = context.getEncryption(id);
  if (!encryption) return 'no-key';
  context.debug?.(
    `sync: update-session sid=${id.slice(-8)} hasAS=${Boolean(body.agentState)} ` +
      `ver=${body.agentState?.version} oldVer=${known.agentStateVersion}`,
  );

  // Gives null for a missing text, for a reader that returns null and for one that throws.
  // Spreading null into the row below adds no fields, so one bad record doesn't hold back the
  // other.
  const decode = async <T>(
    text: UpdateSessionBody['metadata'],
    read: (version: number, text: string) => Promise<T | null>,
  ): Promise<{ record: T; version: number } | null> => {
    if (!text) return null;
    try {
      const record = await read(text.version, text.value);
      return record && { record, version: text.version };
    } catch (error) {
      context.debug?.(`sync: DECRYPT FAILED: ${errorText(error)}`);
      return null;
    }
  };
  const agentState = await decode(body.agentState, (...text) => encryption.decryptAgentState(...text));
  const metadata = await decode(body.metadata, (...text) => encryption.decryptMetadata(...text));
  if (agentState) context.debug?.(`sync: decrypted ${requestIds(agentState.record)}`);

  // Decoding takes time, so the row is read again: merging into the earlier one would undo changes
  // made meanwhile or bring back a deleted session.
  const session = context.getSession(id);
  if (!session) return 'removed-during-decrypt';
  // If metadata of version 2 are readable and an agent state of version 7 is not, the row gets
  // metadataVersion 2 and keeps its agentStateVersion, while updatedAt and seq are taken from the
  // stamp in either case.
  const updated: Session = {
    ...session,
    ...(agentState && { agentState: agentState.record, agentStateVersion: agentState.version }),
    ...(metadata && { metadata: metadata.record, metadataVersion: metadata.version }),
    updatedAt: stamp.createdAt,
    seq: stamp.seq,
  };
  storage.getState().applySessions([updated]);
  if (body.agentState) context.onAgentStateChanged?.(id, context.getSession(id)?.agentState ?? null);
  return 'applied';
}

/**
 * Lists only the keys, so the contents of requests stay out of the debug text. A missing record
 * counts as empty and gives [].
 */
function requestIds({ requests, completedRequests }: AgentState): string {
  const ids = (record: object | null | undefined) => JSON.stringify(Object.keys(record ?? {}));
  return `reqs=${ids(requests)} comp=${ids(completedRequests)}`;
}
