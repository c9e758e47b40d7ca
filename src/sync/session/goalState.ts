/** What a session works towards across its turns. */
import { z } from 'zod';

/**
 * The budget's null is let through before coercion, which would turn it into 0. The other counts
 * do turn null into 0, and their defaults cover only missing fields.
 */
export const GoalStateSchema = z.object({
  objective: z.string(),
  status: z.enum(['active', 'paused', 'blocked', 'usage_limited', 'budget_limited', 'complete']),
  /** Null without a budget. */
  tokenBudget: z.coerce.number().nullable().default(null),
  tokensUsed: z.coerce.number().default(0),
  consecutiveFailures: z.coerce.number().default(0),
  /** ISO 8601. */
  createdAt: z.string(),
  updatedAt: z.string(),
});

export type GoalState = z.infer<typeof GoalStateSchema>;

/**
 * One unreadable field makes the whole goal null.
 */
export function parseGoalState(value: unknown): GoalState | null {
  return GoalStateSchema.safeParse(value).data ?? null;
}

/**
 * Null and undefined each equal only themselves. A field added to the schema must be added here
 * too, or its changes go unnoticed.
 */
export function goalStateEqual(a: GoalState | null | undefined, b: GoalState | null | undefined): boolean {
  if (a === b) return true;
  if (!a || !b) return false;
  return (
    a.objective === b.objective &&
    a.status === b.status &&
    a.tokenBudget === b.tokenBudget &&
    a.tokensUsed === b.tokensUsed &&
    a.consecutiveFailures === b.consecutiveFailures &&
    a.createdAt === b.createdAt &&
    a.updatedAt === b.updatedAt
  );
}
