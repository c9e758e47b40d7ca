import { OperationError } from '../contract';
import type { Clock } from './clock';
import type { SettledPermission } from './sessionRecord';
import type { SessionBook } from './sessions';

export type PermissionReply = {
  id: string;
  approved: boolean;
  mode?: string;
  allowTools?: string[];
  decision?: SettledPermission['decision'];
  reason?: string;
  /** The tool's input as the user edited it, or with the answers to its questions. */
  updatedInput?: unknown;
};

/** The number of answered requests that the agent state keeps, so that it doesn't grow with the conversation. */
const SETTLED_KEPT = 100;

/** The rule that allows one tool. Shell commands are allowed line by line. */
export function permissionRule(tool: string, input: unknown): string {
  if (tool === 'Bash' && input && typeof input === 'object' && 'command' in input) {
    return `Bash(${String(input.command)})`;
  }
  return tool;
}

/** Makes the agent wait until the user has answered. The open requests are part of the session's agent state. */
export class Permissions {
  #waiting = new Map<string, (reply: PermissionReply | null) => void>();

  constructor(
    private readonly sessions: SessionBook,
    private readonly clock: Clock,
  ) {}

  /** Resolves with the user's answer, or with null when the request was withdrawn. */
  ask(sessionId: string, id: string, tool: string, input: unknown): Promise<PermissionReply | null> {
    const { agentState } = this.sessions.view(sessionId);
    const request = { tool, arguments: input, createdAt: this.clock.now() };
    return new Promise((resolve) => {
      this.#waiting.set(id, resolve);
      this.sessions.changeAgentState(sessionId, {
        ...agentState,
        requests: { ...agentState.requests, [id]: request },
      });
    });
  }

  answer(sessionId: string, reply: PermissionReply): void {
    const { agentState } = this.sessions.view(sessionId);
    if (!Object.hasOwn(agentState.requests, reply.id)) {
      // Only the first answer counts.
      if (Object.hasOwn(agentState.completedRequests, reply.id)) return;
      throw new OperationError('permission request not found');
    }
    const { mode, decision, reason, allowTools } = reply;
    this.#settle(sessionId, reply.id, {
      status: reply.approved ? 'approved' : 'denied',
      ...(mode === undefined ? {} : { mode }),
      ...(decision === undefined ? {} : { decision }),
      ...(reason === undefined ? {} : { reason }),
      ...(allowTools === undefined ? {} : { allowedTools: allowTools }),
    });
    if (reply.approved && allowTools) this.allow(sessionId, allowTools);
    if (reply.approved && mode !== undefined) this.setMode(sessionId, mode);
    this.#release(reply.id, reply);
  }

  /** The conversation needs no permission for these from now on. */
  allow(sessionId: string, rules: string[]): void {
    const { allowedTools } = this.sessions.record(sessionId);
    this.sessions.keep(sessionId, { allowedTools: [...new Set([...allowedTools, ...rules])] });
  }

  /** Called when the session is stopped and nobody waits for answers any more. */
  withdrawAll(sessionId: string): void {
    for (const id of Object.keys(this.sessions.view(sessionId).agentState.requests)) {
      this.#settle(sessionId, id, { status: 'canceled' });
      this.#release(id, null);
    }
  }

  setMode(sessionId: string, mode: string): void {
    this.sessions.set(sessionId, { permissionMode: mode });
    this.sessions.changeMetadata(sessionId, { permissionMode: mode });
  }

  #settle(
    sessionId: string,
    id: string,
    answer: Omit<SettledPermission, 'tool' | 'arguments' | 'createdAt' | 'completedAt'>,
  ) {
    const { agentState } = this.sessions.view(sessionId);
    const { [id]: request, ...requests } = agentState.requests;
    if (!request) return;
    const settled = Object.entries(agentState.completedRequests).slice(1 - SETTLED_KEPT);
    settled.push([id, { ...request, completedAt: this.clock.now(), ...answer }]);
    this.sessions.changeAgentState(sessionId, {
      ...agentState,
      requests,
      completedRequests: Object.fromEntries(settled),
    });
  }

  #release(id: string, reply: PermissionReply | null): void {
    this.#waiting.get(id)?.(reply);
    this.#waiting.delete(id);
  }
}
