/*
 * Keeps an in-memory record of work that runs beside conversations. A caller registers work with
 * `begin` and reports its end through the function it gets back. Both steps pass through `#list`,
 * which stores the entry and then announces it. `stop` calls the work's own callback and leaves
 * the entry as it is, so the status changes when the end is reported.
 */
import { OperationError } from '../../contract';
import type { Clock } from '../clock';
import type { MachineEvents } from '../events';

type BackgroundKind = 'subagent' | 'dag_node' | 'scheduled_run' | 'task_thread' | 'tool_background_task';

type Work = {
  id: string;
  kind: BackgroundKind;
  /** The conversation beside which the work is shown. */
  sessionId: string;
  /** The work's own conversation, if it has one. */
  threadId: string | null;
  title: string;
  subtitle?: string;
  stop: () => unknown;
};

type Ended = 'completed' | 'failed' | 'cancelled';
type Listed = { work: Work; status: 'running' | Ended; createdAt: number; updatedAt: number };

const ENDED_MAX = 50;

/** The work that goes on beside conversations, and what has recently ended. */
export class BackgroundWork {
  #listed = new Map<string, Listed>();

  constructor(
    private readonly events: MachineEvents,
    private readonly clock: Clock,
  ) {}

  /** Returns the function to call when the work has ended. */
  begin(work: Work): (status: Ended) => void {
    const createdAt = this.clock.now();
    this.#list({ work, status: 'running', createdAt, updatedAt: createdAt });
    return (status) => {
      // A second report finds the entry already ended, or dropped from the map, and changes
      // nothing.
      if (this.#listed.get(work.id)?.status !== 'running') return;
      this.#list({ work, status, createdAt, updatedAt: this.clock.now() });
      const ended = [...this.#listed].filter(([, listed]) => listed.status !== 'running');
      // With 52 ended entries this removes the first two, and with 50 or fewer none. A Map keeps
      // an id's place when its value is replaced, so "first" means begun first, not ended first.
      for (const [id] of ended.slice(0, -ENDED_MAX)) this.#listed.delete(id);
    };
  }

  /**
   * Without a session id, the work of all conversations is returned.
   */
  list(sessionId?: string) {
    return [...this.#listed.values()]
      .filter(({ work }) => !sessionId || work.sessionId === sessionId)
      .map(({ work: { id, kind, threadId, title, subtitle, sessionId: parentThreadId }, ...listed }) => ({
        id,
        kind,
        parentThreadId,
        threadId,
        status: listed.status,
        title,
        subtitle: subtitle ?? null,
        createdAt: new Date(listed.createdAt).toISOString(),
        updatedAt: new Date(listed.updatedAt).toISOString(),
        openTarget: null,
        stopAction: { method: 'stop-run', params: { runId: id } },
      }));
  }

  async stop(id: string): Promise<void> {
    const listed = this.#listed.get(id);
    if (listed?.status !== 'running') throw new OperationError(`run ${id} is not running`);
    await listed.work.stop();
  }

  #list(listed: Listed): void {
    this.#listed.set(listed.work.id, listed);
    this.events.backgroundWorkChanged(listed.work.sessionId, listed.work.id, listed.status);
  }
}
