/** What a session works towards across its turns. */

export type GoalState = {
  objective: string;
  status: 'active' | 'paused' | 'blocked' | 'usage_limited' | 'budget_limited' | 'complete';
  /** Null without a budget. */
  tokenBudget: number | null;
  tokensUsed: number;
  consecutiveFailures: number;
  /** ISO 8601. */
  createdAt: string;
  updatedAt: string;
};
