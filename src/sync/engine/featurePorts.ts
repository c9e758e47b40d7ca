/** What the engine starts in the features above it, which install their operations when they load. */
import type { KvChange } from './syncMembers';

export type FeaturePorts = {
  /** Reads the git status of the session's project again. */
  invalidateGitStatus(sessionId: string): void;
  /** The session is gone. */
  clearGitStatus(sessionId: string): void;
  applyUiSlotChanges(changes: readonly KvChange[]): void;
  /** A call rings, or was answered, declined or missed. */
  emitLiveCallFrame(frame: Readonly<Record<string, unknown>>): void;
  /** The tabs that a session's browser pane shows on its machine. The guard holds while the same account is signed in. */
  ingestRelayedPaneReadModel(
    command: Readonly<Record<string, unknown>>,
    sourceMachineId: string,
    guard: { current(): boolean },
  ): void;
  /** A project's prompt file was too long and has been cut. */
  handleProjectPromptTruncated(notice: unknown): Promise<void>;
  /** Ties the requests for updates of the app's scripts to the account; nulls end that. */
  syncOtaTicket(fetchTicket: (() => Promise<string | null>) | null, account: string | null): void;
};

export const featurePorts: FeaturePorts = {
  invalidateGitStatus: () => {},
  clearGitStatus: () => {},
  applyUiSlotChanges: () => {},
  emitLiveCallFrame: () => {},
  ingestRelayedPaneReadModel: () => {},
  handleProjectPromptTruncated: async () => {},
  syncOtaTicket: () => {},
};

export function installFeaturePorts(ports: Partial<FeaturePorts>): void {
  Object.assign(featurePorts, ports);
}
