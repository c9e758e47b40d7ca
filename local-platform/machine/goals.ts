/*
 * Manages the goal stored in each session's record and holds no copy of its own. Every change
 * builds a new goal object and saves it through one private method, and the times come from the
 * machine's clock.
 */
import { OperationError } from '../contract';
import type { Clock } from './clock';
import type { Goal } from './sessionRecord';
import type { SessionBook } from './sessions';

export type GoalChange =
  | { action: 'clear' }
  | { action: 'pause' | 'resume' }
  | { action: 'edit_objective'; objective: string }
  | { action: 'set_budget'; tokenBudget?: number | null };

const GOAL_ROUND_TOKENS = 12_000;
const GOAL_TOKENS = 3 * GOAL_ROUND_TOKENS;

/** The goal after one round of work. It is reached after three rounds, unless its budget runs out first. */
function goalAfterRound(goal: Goal, at: string): Goal {
  // With a budget of 20,000, the first round reaches 12,000 and keeps the status, and the second
  // reaches 24,000 and ends as budget_limited. Completion is tested first, so a budget of exactly
  // 36,000 ends as complete in the third round.
  const tokensUsed = goal.tokensUsed + GOAL_ROUND_TOKENS;
  const spent = goal.tokenBudget !== null && tokensUsed >= goal.tokenBudget;
  const status = tokensUsed >= GOAL_TOKENS ? 'complete' : spent ? 'budget_limited' : goal.status;
  return { ...goal, tokensUsed, status, updatedAt: at };
}

/** A conversation's standing objective, which the agent pursues from turn to turn. */
export class Goals {
  constructor(
    private readonly sessions: SessionBook,
    private readonly clock: Clock,
  ) {}

  get(sessionId: string): Goal | null {
    return this.sessions.view(sessionId).goal;
  }

  /**
   * Replaces any earlier goal, and the token count starts again at 0.
   */
  set(sessionId: string, objective: string, tokenBudget: number | null): void {
    const at = this.#now();
    this.#save(sessionId, {
      objective,
      status: 'active',
      tokenBudget,
      tokensUsed: 0,
      consecutiveFailures: 0,
      createdAt: at,
      updatedAt: at,
    });
  }

  change(sessionId: string, change: GoalChange): void {
    // Handled before the lookup, so clearing a conversation without a goal is no error.
    if (change.action === 'clear') {
      this.#save(sessionId, null);
      return;
    }
    const goal = this.get(sessionId);
    if (!goal) throw new OperationError('This conversation has no goal');
    // Only the changed fields are replaced. The tokens used so far stay, also on resuming or with
    // a new budget.
    this.#save(sessionId, { ...goal, ...changed(change), updatedAt: this.#now() });
  }

  finishRound(sessionId: string): Goal | null {
    const goal = this.get(sessionId);
    // Without a goal nothing is saved, and the result is null.
    if (goal) this.#save(sessionId, goalAfterRound(goal, this.#now()));
    return this.get(sessionId);
  }

  #save(sessionId: string, goal: Goal | null): void {
    // The status is also kept beside the goal. Writing both in one change keeps them in step.
    this.sessions.change(sessionId, { goal, goalStatus: goal?.status ?? null });
  }

  #now(): string {
    return new Date(this.clock.now()).toISOString();
  }
}

function changed(change: Exclude<GoalChange, { action: 'clear' }>): Partial<Goal> {
  switch (change.action) {
    case 'pause':
      return { status: 'paused' };
    case 'resume':
      return { status: 'active' };
    case 'edit_objective':
      return { objective: change.objective };
    case 'set_budget':
      // A missing budget becomes null, which means no limit.
      return { tokenBudget: change.tokenBudget ?? null };
  }
}
