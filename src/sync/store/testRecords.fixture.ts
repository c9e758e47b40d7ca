/** Session rows and transcript records as tests need them. */
import type { AgentTextItem, NormalizedMessage } from '../transcript/records/normalizedMessage';
import type { IncomingSession, Machine } from './types';

/**
 * `change` is spread last, so a test names just the fields it is about. A given `metadata`
 * replaces the default one as a whole. The default machine `m` is also the id that `machineRow`
 * gives.
 */
export function sessionRow(change: Partial<IncomingSession> = {}): IncomingSession {
  return {
    id: 'a',
    seq: 1,
    createdAt: 1,
    updatedAt: 1,
    active: true,
    activeAt: 1,
    metadata: { path: '/work', host: 'desk', machineId: 'm' },
    metadataVersion: 1,
    agentState: null,
    agentStateVersion: 0,
    ...change,
  };
}

/**
 * `activeAt` is the time of the call, so it follows a faked clock.
 */
export function machineRow(change: Partial<Machine> = {}): Machine {
  return {
    id: 'm',
    active: true,
    activeAt: Date.now(),
    seq: 0,
    createdAt: 0,
    updatedAt: 0,
    metadata: null,
    metadataVersion: 0,
    hostState: null,
    hostStateVersion: 0,
    ...change,
  };
}

/** The agent's text of this number; its row is `<id>#0`. */
export function textRecord(number: number): NormalizedMessage {
  // The number is also the record's time, so a higher number is a later record.
  const item: AgentTextItem = { type: 'text', text: `Text ${number}`, uuid: `u${number}`, parentUUID: null };
  return { id: `r${number}`, createdAt: number, isSidechain: false, role: 'agent', content: [item] };
}

/**
 * Both ends are included: 72 to 171 makes 100 records.
 */
export function textRecords(first: number, last: number): NormalizedMessage[] {
  return Array.from({ length: last - first + 1 }, (_, index) => textRecord(first + index));
}
