/** Whether a session's agent works, as told by many sources in any order: it only moves forward in time. */

export type ActivityDelta =
  | { kind: 'turn-start' | 'compressing' | 'requires-action' | 'turn-end'; at: number }
  | { kind: 'heartbeat'; at: number; thinking: boolean; thinkingStatus?: string };
