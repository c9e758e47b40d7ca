/**
 * What the store, its hooks and the transcript start on the floors above. `components/shell/boot/installPorts.ts` connects
 * them at the start.
 */
import type { Settings } from '../settings/accountSettings';
import type { IncomingSession } from './types';

export type EnginePort = {
  /** Applies a change of the account's settings and sees that it reaches the server. */
  applySettings(change: Partial<Settings>): void;
  /** Fetches the profiles that the store lacks and applies them. */
  assumeUsers(userIds: readonly string[]): Promise<void>;
  /** Finds out which machine this device is. */
  ensureLocalMachineId(): void;
  /** Forgets the details fetched for a session's opened tool groups. */
  clearToolGroupDetailsForSession(sessionId: string): void;
  /** Reads the machines' session lists again. */
  refreshSessions(): void;
  /**
   * A row was pushed with a lower version than the current one: it is late, or its agent has restarted and counts from 1
   * again. The session's machine is asked for the newest.
   */
  settlePushedSession(pushed: IncomingSession): void;
  /** Reads again which messages wait for the agent on the session's machine. */
  invalidatePendingQueue(sessionId: string): void;
  /** The session to which the voice session is bound. */
  getCurrentRealtimeSessionId(): string | null;
  /** Sends a text to the voice agent; does nothing without a voice session. */
  sendVoiceText(text: string): void;
};

export const enginePort: EnginePort = {
  applySettings: () => {},
  assumeUsers: async () => {},
  ensureLocalMachineId: () => {},
  clearToolGroupDetailsForSession: () => {},
  refreshSessions: () => {},
  settlePushedSession: () => {},
  invalidatePendingQueue: () => {},
  getCurrentRealtimeSessionId: () => null,
  sendVoiceText: () => {},
};

export function installEnginePort(port: Partial<EnginePort>): void {
  Object.assign(enginePort, port);
}
