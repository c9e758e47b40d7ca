/** What the codec has decoded already, so that an update that repeats a version is not parsed again. */
import { RecentMap } from '@/utils/RecentMap';
import type { AgentState } from '../session/agentState';
import type { MachineMetadata } from '../session/machineMetadata';
import type { Metadata } from '../session/sessionMetadata';

/** A message of the server's; `content` is null when its text could not be read. */
export type DecodedMessage = { id: string; seq: number; content: unknown; createdAt: number };

/**
 * Keeps each kind of record in a map with its own limit, so that many messages can't push out
 * agent states. A full map drops the entry that was used longest ago, and a read counts as use. A
 * missing entry is therefore normal, and callers must be able to decode again.
 */
export class EncryptionCache {
  private readonly agentStates = new RecentMap<string, AgentState>(1000);
  private readonly metadata = new RecentMap<string, Metadata>(1000);
  private readonly messages = new RecentMap<string, DecodedMessage>(1000);
  private readonly machineMetadata = new RecentMap<string, MachineMetadata>(500);
  private readonly hostStates = new RecentMap<string, unknown>(500);

  /**
   * Null means only that nothing is cached. The caller still has to check that the record belongs
   * to its text, since a version can be used twice.
   */
  getCachedAgentState(sessionId: string, version: number): AgentState | null {
    return this.agentStates.get(versionKey(sessionId, version)) ?? null;
  }

  setCachedAgentState(sessionId: string, version: number, agentState: AgentState): void {
    this.agentStates.set(versionKey(sessionId, version), agentState);
  }

  getCachedMetadata(sessionId: string, version: number): Metadata | null {
    return this.metadata.get(versionKey(sessionId, version)) ?? null;
  }

  setCachedMetadata(sessionId: string, version: number, metadata: Metadata): void {
    this.metadata.set(versionKey(sessionId, version), metadata);
  }

  /**
   * Takes no session id, since messages are stored under their own ids. That is also why clearing
   * a session can't find them.
   */
  getCachedMessage(messageId: string): DecodedMessage | null {
    return this.messages.get(messageId) ?? null;
  }

  setCachedMessage(message: DecodedMessage): void {
    this.messages.set(message.id, message);
  }

  getCachedMachineMetadata(machineId: string, version: number): MachineMetadata | null {
    return this.machineMetadata.get(versionKey(machineId, version)) ?? null;
  }

  setCachedMachineMetadata(machineId: string, version: number, metadata: MachineMetadata): void {
    this.machineMetadata.set(versionKey(machineId, version), metadata);
  }

  /** Undefined when none is cached, since null is a valid host state. */
  getCachedHostState(machineId: string, version: number): unknown {
    // Passed on without the "?? null" of the other getters, which would make a miss look like a
    // cached null.
    return this.hostStates.get(versionKey(machineId, version));
  }

  setCachedHostState(machineId: string, version: number, hostState: unknown): void {
    this.hostStates.set(versionKey(machineId, version), hostState);
  }

  /** The session's messages stay. */
  clearSessionCache(sessionId: string): void {
    forgetVersions(this.agentStates, sessionId);
    forgetVersions(this.metadata, sessionId);
  }

  /**
   * Covers both kinds of record that are kept by machine. Other machines' versions stay.
   */
  clearMachineCache(machineId: string): void {
    forgetVersions(this.machineMetadata, machineId);
    forgetVersions(this.hostStates, machineId);
  }

  clearAll(): void {
    this.agentStates.clear();
    this.metadata.clear();
    this.messages.clear();
    this.machineMetadata.clear();
    this.hostStates.clear();
  }

  getStats() {
    const counts = {
      agentStates: this.agentStates.size,
      metadata: this.metadata.size,
      messages: this.messages.size,
      machineMetadata: this.machineMetadata.size,
      hostStates: this.hostStates.size,
    };
    // The sum is taken over counts before totalEntries joins it, so the total doesn't include
    // itself. With 1000 agent states and nothing else, both numbers are 1000.
    return { ...counts, totalEntries: Object.values(counts).reduce((sum, count) => sum + count, 0) };
  }
}

/**
 * Version 7 of the session "s" is kept under "s:7". forgetVersions relies on the id coming first,
 * followed by the colon.
 */
function versionKey(ownerId: string, version: number): string {
  return `${ownerId}:${version}`;
}

function forgetVersions(cache: RecentMap<string, unknown>, ownerId: string): void {
  // The colon ends the id, so forgetting "s1" removes "s1:3" but leaves "s10:3".
  const prefix = `${ownerId}:`;
  for (const key of cache.keys()) if (key.startsWith(prefix)) cache.delete(key);
}
