/** What the engine starts in the features above it. `components/shell/boot/installPorts.ts` connects them at the start. */
import type { ListenLocalDaemon } from '@/platform/localDaemonEvents';

export type FeaturePorts = {
  /** The session's conversation came on screen: reads the git status of its project, and keeps it fresh from now on. */
  followGitStatus(sessionId: string): void;
  /** Reads it again, if it is followed. */
  invalidateGitStatus(sessionId: string): void;
  /** Ends the above for a session that is gone. */
  clearGitStatus(sessionId: string): void;
  /** A call rings, or was answered, declined or missed. */
  emitLiveCallFrame(frame: Readonly<Record<string, unknown>>): void;
  /**
   * The tabs that a session's browser pane shows on its machine. The guard is current while the same account is signed in.
   */
  ingestRelayedPaneReadModel(
    command: Readonly<Record<string, unknown>>,
    sourceMachineId: string,
    guard: { current(): boolean },
  ): void;
  /** Listens to the desktop host's browser panes until the bridge ends. */
  registerBrowserPaneListeners(bridge: {
    listen: ListenLocalDaemon;
    endWithBridge(end: () => void): () => void;
  }): void;
  /** A project's prompt file was too long and has been cut. */
  handleProjectPromptTruncated(notice: unknown): Promise<void>;
};

export const featurePorts: FeaturePorts = {
  followGitStatus: () => {},
  invalidateGitStatus: () => {},
  clearGitStatus: () => {},
  emitLiveCallFrame: () => {},
  ingestRelayedPaneReadModel: () => {},
  registerBrowserPaneListeners: () => {},
  handleProjectPromptTruncated: async () => {},
};

export function installFeaturePorts(ports: Partial<FeaturePorts>): void {
  Object.assign(featurePorts, ports);
}
