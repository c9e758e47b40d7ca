/*
 * Stores scheduled tasks, works out when each is due next and starts the runs. `keepTime` is the
 * loop: it starts what is due, then sleeps until the next planned time or until a change wakes it.
 * Changes are written through `#save`, and those that need a new time go through `#planned` first.
 * A run begins in `runNow` and ends in `#finish`, which plans the next one. `close` ends the loop.
 */
import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../../contract';
import type { Clock } from '../clock';
import type { MachineEvents } from '../events';
import { nextCronTime } from './cron';
import { ownTimeZone, timeOfClock } from './zoneClock';

export type Schedule =
  | { kind: 'cron'; expr: string }
  | { kind: 'every'; every_seconds: number; anchor?: string }
  | { kind: 'at'; at: string }
  | { kind: 'manual' };

type TaskStatus = 'active' | 'paused' | 'completed' | 'expired';

/** The outcome of one run. */
export type RunOutcome = { session_id: string; errored: boolean; reported: boolean; summary: string };

export type ScheduledTask = {
  id: string;
  name: string;
  task_prompt: string;
  timezone: string;
  workdir: string;
  schedule: Schedule;
  profile_id: string | null;
  reasoning_effort: string | null;
  task_type: 'standalone' | 'loop' | 'script';
  enabled: boolean;
  status: TaskStatus;
  delete_after_run: boolean;
  session_id?: string;
  created_at: number;
  updated_at: number;
  state: {
    /**
     * Start of the current run in milliseconds. While it is set, the task can't be started again.
     */
    running_since: number | null;
    /**
     * Null when nothing is planned, such as for a paused or manual task.
     */
    next_run_at: number | null;
    last_run_at: number | null;
    last_status: 'success' | 'failed' | 'running' | null;
    last_result_summary: string | null;
    /**
     * Goes back to 0 after a run without an error.
     */
    consecutive_errors: number;
    total_runs: number;
    outcomes: RunOutcome[];
  };
};

export type NewTask = Pick<ScheduledTask, 'task_prompt' | 'schedule'> &
  Partial<Pick<ScheduledTask, 'id' | 'name' | 'workdir' | 'session_id' | 'delete_after_run' | 'status'>>;

export type TaskChange = Partial<
  Pick<
    ScheduledTask,
    | 'name'
    | 'task_prompt'
    | 'schedule'
    | 'timezone'
    | 'workdir'
    | 'profile_id'
    | 'reasoning_effort'
    | 'delete_after_run'
  >
>;

/** Starts a run. Returns its conversation at once, and a promise of its outcome. */
export type StartRun = (task: ScheduledTask) => {
  sessionId: string;
  outcome: Promise<Omit<RunOutcome, 'session_id'>>;
};

const KEY_PREFIX = 'machine/schedule/';
const OUTCOMES_MAX = 20;

/** The machine's scheduled tasks. Tasks that were due while the machine was off run at its next start. */
export class Schedules {
  #closed = new AbortController();
  /** Aborted when a task changes, so that the timer computes its next wait again. */
  #changed = new AbortController();

  constructor(
    private readonly store: RecordStore,
    private readonly events: Pick<MachineEvents, 'scheduledTasksChanged'>,
    private readonly clock: Clock,
    private readonly defaultPath: string,
    private readonly startRun: StartRun,
  ) {}

  list(): ScheduledTask[] {
    return this.store.entries<ScheduledTask>(KEY_PREFIX).map(([, task]) => task);
  }

  get(id: string): ScheduledTask {
    const task = this.store.get<ScheduledTask>(KEY_PREFIX + id);
    if (!task) throw new OperationError('scheduled task not found');
    return task;
  }

  create({
    id = randomUUID(),
    name,
    task_prompt,
    workdir,
    status = 'active',
    ...task
  }: NewTask): ScheduledTask {
    const now = this.clock.now();
    const timezone = ownTimeZone();
    // A task that isn't active may have a time in the past, because it won't be planned.
    if (status === 'active') assertHasTime({ ...task, timezone }, now);
    return this.#save('created', {
      ...task,
      id,
      name: name?.trim() || task_prompt.replace(/\s+/g, ' ').slice(0, 40),
      task_prompt,
      timezone,
      workdir: workdir ?? this.defaultPath,
      profile_id: null,
      reasoning_effort: null,
      task_type: 'standalone',
      enabled: status === 'active',
      status,
      delete_after_run: task.delete_after_run ?? false,
      created_at: now,
      updated_at: now,
      state: {
        running_since: null,
        next_run_at: status === 'active' ? timeOf({ ...task, timezone }, now) : null,
        last_run_at: null,
        last_status: null,
        last_result_summary: null,
        consecutive_errors: 0,
        total_runs: 0,
        outcomes: [],
      },
    });
  }

  update(id: string, change: TaskChange): ScheduledTask {
    // Planning starts again from now after any change. Renaming a task that repeats every hour
    // therefore puts its next run a full hour ahead.
    const task = { ...this.get(id), ...change };
    if (change.schedule) assertHasTime(task, this.clock.now());
    return this.#planned(task);
  }

  setStatus(id: string, status: TaskStatus): ScheduledTask {
    return this.#planned({ ...this.get(id), status, enabled: status === 'active' });
  }

  delete(id: string): void {
    // Throws for an unknown id, so no deletion is announced for a task that doesn't exist.
    this.get(id);
    this.store.delete(KEY_PREFIX + id);
    this.#announce('deleted', id);
  }

  /** Returns the conversation of the run. */
  runNow(id: string): string {
    const task = this.get(id);
    if (task.state.running_since) throw new OperationError('the task is running');
    const startedAt = this.clock.now();
    const { sessionId, outcome } = this.startRun(task);
    const state = { ...task.state, running_since: startedAt, last_run_at: startedAt };
    // Saved without `#planned`, so that no next time is set while the run goes on. `#finish` plans
    // it when the run has ended.
    this.#save('started', { ...task, state: { ...state, last_status: 'running', next_run_at: null } });
    void outcome.then((ended) => this.#finish(id, { session_id: sessionId, ...ended }));
    return sessionId;
  }

  /** Runs tasks when they are due, for as long as the machine is on. */
  async keepTime(): Promise<void> {
    for (const task of this.list()) {
      // The run ended when the machine was closed.
      if (task.state.running_since) {
        // Planning happens from now, so an interrupted run isn't made up for at once. A task that
        // was merely due keeps its past time, and the loop below starts it in its first pass.
        this.#planned({ ...task, state: { ...task.state, running_since: null, last_status: 'failed' } });
      }
    }
    while (!this.#closed.signal.aborted) {
      // Renewed before the tasks are read. A change made later in this pass, including a run
      // started below, aborts this controller, so the sleep gets a signal that has already fired
      // and the list is read again.
      this.#changed = new AbortController();
      // A running task can have a planned time if it was updated during the run, so both fields
      // are checked.
      const waiting = this.list().flatMap(({ id, state }) =>
        state.next_run_at && !state.running_since ? { id, at: state.next_run_at } : [],
      );
      for (const { id, at } of waiting) if (at <= this.clock.now()) this.runNow(id);
      const later = waiting.filter(({ at }) => at > this.clock.now()).map(({ at }) => at);
      const signal = AbortSignal.any([this.#closed.signal, this.#changed.signal]);
      // The wait is at most a day. With no later task, the minimum is now plus `DAY_MS`, which
      // leaves 86,400,000 ms.
      const wait = Math.min(...later, this.clock.now() + DAY_MS) - this.clock.now();
      await this.clock.sleep(wait, signal);
    }
  }

  close(): void {
    this.#closed.abort();
  }

  #finish(id: string, outcome: RunOutcome): void {
    // Read again, because the task may have been changed or deleted during the run.
    const task = this.store.get<ScheduledTask>(KEY_PREFIX + id);
    // After closing, the stored task stays marked as running, and the next `keepTime` records it
    // as failed.
    if (!task || this.#closed.signal.aborted) return;
    // One finished run is enough for the deletion, even if it failed or was started by hand.
    if (task.delete_after_run) {
      this.delete(id);
      return;
    }
    const { state, schedule } = task;
    // A one-time task is over once its time has passed. If it was started by hand before that, it
    // stays planned for its time.
    const isOver = schedule.kind === 'at' && timeOf(task, this.clock.now()) === null;
    this.#planned({
      ...task,
      ...(isOver && { status: 'completed', enabled: false }),
      state: {
        ...state,
        running_since: null,
        last_status: outcome.errored ? 'failed' : 'success',
        last_result_summary: outcome.summary,
        consecutive_errors: outcome.errored ? state.consecutive_errors + 1 : 0,
        total_runs: state.total_runs + 1,
        outcomes: [...state.outcomes, outcome].slice(-OUTCOMES_MAX),
      },
    });
  }

  #planned(task: ScheduledTask): ScheduledTask {
    // The one place where an existing task gets its next time. Without the active status it gets
    // null, which keeps the loop from starting it.
    const next = task.status === 'active' ? timeOf(task, this.clock.now()) : null;
    return this.#save('updated', { ...task, state: { ...task.state, next_run_at: next } });
  }

  #save(action: string, task: ScheduledTask): ScheduledTask {
    const saved = { ...task, updated_at: this.clock.now() };
    this.store.set(KEY_PREFIX + task.id, saved);
    this.#announce(action, task.id, task.session_id);
    return saved;
  }

  #announce(action: string, taskId: string, sessionId?: string): void {
    // Wakes the loop in `keepTime`, which would otherwise sleep on with a wait computed from the
    // old tasks.
    this.#changed.abort();
    this.events.scheduledTasksChanged({ action, taskId, sessionId, updatedAt: this.clock.now() });
  }
}

const DAY_MS = 86_400_000;

type Timed = Pick<ScheduledTask, 'schedule' | 'timezone'>;

function assertHasTime(task: Timed, now: number): void {
  // A manual task has no time by design, so it passes.
  if (task.schedule.kind !== 'manual' && timeOf(task, now) === null) {
    throw new OperationError('the schedule has no time to come');
  }
}

function timeOf({ schedule, timezone }: Timed, now: number): number | null {
  switch (schedule.kind) {
    case 'cron':
      return nextCronTime(schedule.expr, now, timezone);
    case 'every':
      // Counted from the moment of planning, which after a run is its end. A run that takes 10
      // seconds with an interval of 60 begins again 70 seconds after its start.
      return now + schedule.every_seconds * 1000;
    case 'at': {
      // A time without an offset is meant on the clock of the task's zone. The added Z makes
      // `Date.parse` keep the digits as they are, and `timeOfClock` then turns that clock reading
      // into a real time.
      const hasOffset = /(Z|[+-]\d\d:\d\d)$/.test(schedule.at);
      const at = hasOffset ? Date.parse(schedule.at) : timeOfClock(Date.parse(`${schedule.at}Z`), timezone);
      // A time equal to now counts as past, so a task that runs exactly on time is over when its
      // run ends. NaN from an unreadable date also fails the comparison and gives null.
      return at > now ? at : null;
    }
    case 'manual':
      return null;
  }
}
